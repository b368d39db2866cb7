import { nextTick, ref, watch } from 'vue'

/** The consent to the agreements, without which no sign-in is sent. Every visit starts without it. */
export function useConsent(loginFn: () => Promise<unknown>) {
  const isread = ref(false)
  /** The agreement pop-up shows. */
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
      // The pop-up stays while a login runs. An outside sign-in must first be handed the new consent.
      await (waiting ? nextTick() : loginFn())
    }
    isAsking.value = false
    if (agrees) await waiting?.()
  }

  // Back closes the pop-up too.
  watch(isAsking, (asking) => !asking && (threeCb = undefined), { flush: 'sync' })

  return { isread, isAsking, threeReadFn, readPopFn }
}
