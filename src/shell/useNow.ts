import { inject, onScopeDispose, ref, watchEffect } from 'vue'
import { SECOND, secondsOf } from '@/lib'
import { IN_SIGHT } from './openPage'

/** The running time in ms, cut to whole seconds. It stands still out of sight. */
export function useNow() {
  const isInSight = inject(IN_SIGHT)
  const now = ref(secondsOf(Date.now()))
  const tick = () => void (now.value = secondsOf(Date.now()))
  let timer: ReturnType<typeof setInterval> | undefined

  watchEffect(() => {
    clearInterval(timer)
    if (!isInSight?.value) return
    tick()
    timer = setInterval(tick, SECOND)
  })
  onScopeDispose(() => clearInterval(timer))
  return now
}
