import { watch, type Ref } from 'vue'
import { dateText } from '@/lib'
import { inBackground, keepPageOpen, onOutdated } from '@/shell'
import { useLoad } from '@/widgets'
import { fetchToday } from './today'

/** The day that the page shows, as far as it is known. */
export function useToday(now: Readonly<Ref<number>>) {
  const { data: today, refresh } = useLoad(() => fetchToday())

  /** The user does not wait for the answer, so a failure is not shown. */
  const refreshDay = () => void inBackground(refresh)

  /** Loads the day again while the user waits: they may have punched on another phone, or the shift may have changed. */
  const waitForDay = async () => (today.value = await keepPageOpen(() => fetchToday(true)))

  /** What was loaded no longer counts. A tap waits until the day is there again. */
  function forgetDay(): void {
    today.value = undefined
    refreshDay()
  }
  watch(() => dateText(now.value), forgetDay)
  // After a failed save, the server may have a punch that the page does not show.
  onOutdated(forgetDay)

  return { today, refreshDay, waitForDay }
}
