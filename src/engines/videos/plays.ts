// Counts how often videos are played, but only while the home page of the video centre is open.
import { defineStore } from 'pinia'
import { ref } from 'vue'
import { SECOND, wholeSeconds } from '@/lib'
import { reportUnhandled, videoCenterApi, type VideoRecord } from '@/server'

/** Gives -1 for a video without a duration. Hours are ignored. */
export function secondsOf(duration: VideoRecord['duration']): number {
  const text = String(duration ?? '').trim()
  if (text === '') return -1
  const [seconds = NaN, minutes = 0] = text.split(':').map(Number).reverse()
  return minutes * 60 + seconds
}

/** Whether more than a minute was played, or more than half of a video that takes no longer than a minute. */
export function isWatched(elapsed: number, duration: VideoRecord['duration']): boolean {
  const length = secondsOf(duration)
  return length === -1 || elapsed > (length > 60 ? 60 : length / 2)
}

export const usePlayStore = defineStore('plays', () => ({ isCounting: ref(false) }))

/** Counts the plays of one tile. `end` may be called at the end of the video and again when it closes, but counts once. */
export function usePlayCount(getVideo: () => Pick<VideoRecord, 'id' | 'duration'>) {
  const plays = usePlayStore()
  let startedAt: number | undefined

  return {
    start: () => void (startedAt = plays.isCounting ? wholeSeconds(Date.now()) : undefined),

    end(): void {
      if (startedAt === undefined) return
      const { id, duration } = getVideo()
      const elapsed = (wholeSeconds(Date.now()) - startedAt) / SECOND
      startedAt = undefined
      if (isWatched(elapsed, duration)) videoCenterApi.api_play_incremental({ id }).catch(reportUnhandled)
    },
  }
}
