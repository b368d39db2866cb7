// Which plays count. The video centre's home switches the counting on for as long as it is open.
import { defineStore } from 'pinia'
import { ref } from 'vue'
import { SECOND } from '@/lib'
import { reportUnhandled, videoCenterApi, type VideoRecord } from '@/server'

/** -1 where a video names none. Hours do not count. */
export function secondsOf(duration: VideoRecord['duration']): number {
  const text = String(duration ?? '').trim()
  if (text === '') return -1
  const [seconds = NaN, minutes = 0] = text.split(':').map(Number).reverse()
  return minutes * 60 + seconds
}

/** More than a minute, or than half of a video that is no longer than that. */
export function isWatched(elapsed: number, duration: VideoRecord['duration']): boolean {
  const length = secondsOf(duration)
  return length === -1 || elapsed > (length > 60 ? 60 : length / 2)
}

export const usePlayStore = defineStore('plays', () => ({ isCounting: ref(false) }))

const wholeSeconds = () => Math.floor(Date.now() / SECOND)

/** One tile's plays. A video that has run out and is then left has ended twice, and counts once. */
export function usePlayCount(getVideo: () => Pick<VideoRecord, 'id' | 'duration'>) {
  const plays = usePlayStore()
  let startedAt: number | undefined

  return {
    start: () => void (startedAt = plays.isCounting ? wholeSeconds() : undefined),

    end(): void {
      if (startedAt === undefined) return
      const { id, duration } = getVideo()
      const elapsed = wholeSeconds() - startedAt
      startedAt = undefined
      if (isWatched(elapsed, duration)) videoCenterApi.api_play_incremental({ id }).catch(reportUnhandled)
    },
  }
}
