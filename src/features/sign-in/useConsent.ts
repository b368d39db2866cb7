import { nextTick, ref, watch } from 'vue'

/** The consent to the agreements, without which no sign-in is sent. Every visit starts without it. */
export function useConsent(loginFn: () => Promise<unknown>) {
  const isread = ref(false)
  const isAsking = ref(false)
  /** The outside-account sign-in that waits for the consent. */
  let threeCb: (() => unknown) | undefined

  function threeReadFn({ cb }: { cb: () => unknown }): void {
    threeCb = cb
    isAsking.value = true
  }

  async function readPopFn(agrees: boolean): Promise<void> {
    const waiting = threeCb
    if (agrees) {
      isread.value = true
      // The pop-up stays while `loginFn` runs. A waiting outside sign-in reads `isread` from a prop, which is updated first.
      await (waiting ? nextTick() : loginFn())
    }
    isAsking.value = false
    if (agrees) await waiting?.()
  }

  // Back closes the pop-up as well. The waiting sign-in must then be forgotten.
  watch(isAsking, (asking) => !asking && (threeCb = undefined), { flush: 'sync' })

  return { isread, isAsking, threeReadFn, readPopFn }
}
