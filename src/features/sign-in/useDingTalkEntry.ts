import { onScopeDispose, ref } from 'vue'
import { device } from '@/device'
import { isHandledFailure } from '@/server'
import { holdSavedPages, onShow, showToast, storage } from '@/shell'
import { finishSignIn, loginSucFn, useSessionStore } from '@/store'
import { dingTalkSignIn, EntryFailure } from './dingTalkSignIn'
import type { DingTalkEntry } from './pageTypes'

const INTRODUCTION = 3000
const TICK = 500
const MOST_TICKS = 360
const PROMPT_TIME = 2000

/** Signs in while the introduction shows, and ends once: on the main page, on a binding page, or outside the app. */
export function useDingTalkEntry(entry: DingTalkEntry) {
  const session = useSessionStore()
  const ifInto = ref(false)
  const ended = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  let isHandedOver = false
  let releasePages = () => {}

  function end(): void {
    clearTimeout(timer)
    ended.abort()
    releasePages()
  }

  function jump(): void {
    end()
    void loginSucFn({ noLogin: true })
  }

  function showPrompt(text: string): void {
    end()
    showToast(text, { icon: 'error', mask: true, duration: PROMPT_TIME })
    setTimeout(() => {
      storage.clear()
      void device.dingTalkBridge.quitPage()
    }, PROMPT_TIME)
  }

  function wait(counter = 0): void {
    function look() {
      if (ifInto.value) jump()
      else if (counter > MOST_TICKS) showPrompt('超时')
      else wait(counter + 1)
    }
    timer = setTimeout(look, counter === 0 ? INTRODUCTION : TICK)
  }

  async function signIn(): Promise<void> {
    try {
      finishSignIn(await dingTalkSignIn(entry, ended.signal), { opensMainPage: false })
      ifInto.value = session.token !== ''
      // The user's saved pages must not be overwritten before the user enters the app.
      releasePages = holdSavedPages()
    } catch (error) {
      if (ended.signal.aborted) return
      // The request layer has opened the binding page, or is leaving the micro-app.
      isHandedOver = isHandledFailure(error)
      if (isHandedOver) clearTimeout(timer)
      else showPrompt(error instanceof EntryFailure ? error.message : '登录失败,请重新进入应用')
    }
  }

  onShow((reason) => {
    if (reason !== 'page' || !isHandedOver) return
    isHandedOver = false
    wait()
  })
  onScopeDispose(end)

  wait()
  void signIn()
  return { showButton: ifInto, jump }
}
