import { inject, onScopeDispose, ref, watchEffect } from 'vue'
import { SECOND, wholeSeconds } from '@/lib'
import { IN_SIGHT } from './openPage'

/** The current time in ms, cut to whole seconds. It stops while the component is out of sight. */
export function useNow() {
  const isInSight = inject(IN_SIGHT)
  const now = ref(wholeSeconds(Date.now()))
  const tick = () => void (now.value = wholeSeconds(Date.now()))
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
