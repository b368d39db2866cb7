import { inject, ref, watchEffect } from 'vue'
import { SECOND, wholeSeconds } from '@/lib'
import { IN_SIGHT } from './openPage'

/** The current time in ms, cut to whole seconds. It stops while the component is out of sight. */
export function useNow() {
  const isInSight = inject(IN_SIGHT)
  const now = ref(wholeSeconds(Date.now()))
  const tick = () => void (now.value = wholeSeconds(Date.now()))

  watchEffect((onCleanup) => {
    if (!isInSight?.value) return
    tick()
    const timer = setInterval(tick, SECOND)
    onCleanup(() => clearInterval(timer))
  })
  return now
}
