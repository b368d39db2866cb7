import { onScopeDispose, shallowRef } from 'vue'
import { device } from '@/device'
import { delay } from '@/lib'
import { isHandledFailure, type SignInRecord } from '@/server'
import { onShow, showToast, storage } from '@/shell'
import { finishSignIn } from '@/store'
import { dingTalkSignIn, EntryFailure } from './dingTalkSignIn'
import type { DingTalkEntry } from './pageTypes'

const INTRODUCTION = 3000
/** DingTalk may never answer. */
const LONGEST_WAIT = 183_500
const PROMPT_TIME = 2000
const LOGIN_FAILED = '登录失败,请重新进入应用'

/** Signs in while the introduction shows, and ends once: on the main page, on a binding page, or outside the app. */
export function useDingTalkEntry(entry: DingTalkEntry) {
  const record = shallowRef<SignInRecord>()
  const ended = new AbortController()
  const introduction = delay(INTRODUCTION)
  const timer = setTimeout(() => showPrompt('超时'), LONGEST_WAIT)

  function end(): void {
    clearTimeout(timer)
    ended.abort()
  }

  /** The session begins only here. Until then, a reload would save this page over those that the user had open. */
  async function enter(): Promise<void> {
    if (!record.value || ended.signal.aborted) return
    end()
    await finishSignIn(record.value).catch(() => showPrompt(LOGIN_FAILED))
  }

  function showPrompt(text: string): void {
    end()
    showToast(text, { icon: 'error', duration: PROMPT_TIME })
    setTimeout(() => {
      storage.clear()
      void device.dingTalkBridge.quitPage()
    }, PROMPT_TIME)
  }

  async function signIn(): Promise<void> {
    try {
      record.value = await dingTalkSignIn(entry, ended.signal)
      await introduction
      await enter()
    } catch (error) {
      if (ended.signal.aborted) return
      // The request layer has opened the binding page, or is leaving the micro-app.
      if (isHandledFailure(error)) clearTimeout(timer)
      else showPrompt(error instanceof EntryFailure ? error.message : LOGIN_FAILED)
    }
  }

  onScopeDispose(end)
  // The user has left the binding page. Without an account, there is nothing to enter.
  onShow((reason) => reason === 'page' && device.dingTalkBridge.quitPage())
  void signIn()
  return { record, enter }
}
