import { defineStore } from 'pinia'
import { ref } from 'vue'
import { systemInfo } from '@/device'
import { MINUTE } from '@/lib'

/** The few values that the main page shares with its widgets and with other pages. */
export const useAppStore = defineStore('app', () => {
  const appModel = ref(systemInfo.model)
  /** The status bar's height in px, by which the headers move down inside DingTalk. */
  const navHeight = ref(0)
  const tabBarActiveIndex = ref(0)
  const lastTick = ref(Date.now())
  let msgTiming: ReturnType<typeof setInterval> | undefined

  /** Lets the clock tick once a minute, from the first main page on. */
  function setMsgTimingFn(): void {
    msgTiming ??= setInterval(() => (lastTick.value = Date.now()), MINUTE)
  }

  /** The time that relative times are drawn from. Whatever reads it is drawn again when the clock ticks. */
  function getNow(): number {
    return Math.max(lastTick.value, Date.now())
  }

  return {
    appModel,
    navHeight,
    tabBarActiveIndex,
    getNow,
    setMsgTimingFn,
    editNavHeight: (height: number) => void (navHeight.value = height),
    editTabBarActiveIndex: (index: number) => void (tabBarActiveIndex.value = index),
  }
})
