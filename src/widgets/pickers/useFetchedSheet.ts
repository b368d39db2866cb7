import { onUnmounted, shallowRef } from 'vue'
import { CONNECTION_TEXT, holdMask, showToast } from '@/shell'
import { useOpenings } from './useOpenings'

/** A sheet that asks the user for one answer. It needs a large file, which is fetched when the sheet first opens. */
export function useFetchedSheet<File, Answer>(fetchFile: () => Promise<File>) {
  const file = shallowRef<File>()
  let answer: ((given?: Answer) => void) | undefined

  const { isShown, open, closeWith, dismiss } = useOpenings(() => answer?.())

  async function fetchUnderMask(): Promise<void> {
    const mask = holdMask()
    try {
      file.value = await fetchFile()
    } catch {
      showToast(CONNECTION_TEXT.lost)
    } finally {
      mask.release()
    }
  }

  /** Gives nothing when the user gives up, or the sheet cannot open. */
  async function ask(): Promise<Answer | undefined> {
    if (!file.value) await fetchUnderMask()
    if (!file.value || isShown.value) return undefined
    open()
    return new Promise((resolve) => (answer = resolve))
  }

  const finish = (given: Answer) => closeWith(() => answer?.(given))

  onUnmounted(dismiss)

  return { file, isShown, ask, finish, dismiss }
}
