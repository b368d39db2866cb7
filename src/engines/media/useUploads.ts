import { computed, onScopeDispose, shallowReactive } from 'vue'
import { askBeforeLoss } from '@/saving'
import { reportUnhandled } from '@/server'
import { holdMask, noteUpload } from '@/shell'
import { isSure, popup } from '@/store'
import { useFailedFiles } from './useFailedFiles'

/**
 * A page's uploads. `store` takes one file all the way, into the page's list, and fails by throwing. Files run side
 * by side and each ends once, whatever becomes of the others. Those still running when the page goes are aborted,
 * so that none is registered for the next company or user.
 */
export function useUploads(store: (file: File, signal: AbortSignal) => Promise<unknown>, maskTitle?: string) {
  const running = shallowReactive(new Set<Promise<boolean>>())
  const failed = useFailedFiles(upload)
  const leaving = new AbortController()

  async function run(file: File): Promise<boolean> {
    const mask = maskTitle === undefined ? undefined : holdMask(maskTitle)
    try {
      await store(file, leaving.signal)
      return true
    } catch (error) {
      reportUnhandled(error)
      if (!leaving.signal.aborted) failed.add(file)
      return false
    } finally {
      mask?.release()
    }
  }

  function start(file: File): Promise<boolean> {
    failed.drop(file)
    const ending: Promise<boolean> = run(file)
      .finally(noteUpload(file.name))
      .finally(() => running.delete(ending))
    running.add(ending)
    return ending
  }

  /** Ends when these files have, and tells whether all arrived. A page with room for it shows what has `failed`. */
  async function upload(files: readonly File[]): Promise<boolean> {
    return (await Promise.all(files.map(start))).every(Boolean)
  }

  /** For a page without that room: asks for as long as some have failed, until the user gives these up. */
  async function uploadOrAsk(files: readonly File[]): Promise<boolean> {
    let haveArrived = await upload(files)
    while (failed.files.value.length > 0) {
      await popup.whenFailuresRead()
      const left = failed.files.value
      const content = `${left.map(({ name }) => name).join('、')}上传失败`
      const isWanted = await isSure(content, { confirmText: '重试', cancelText: '放弃' })
      failed.files.value = []
      if (isWanted) haveArrived = await upload(left)
    }
    return haveArrived
  }

  /**
   * For a save: sends again what has failed, and waits until nothing runs any more. Tells whether all has arrived, so
   * that nothing is saved for a user who has left meanwhile.
   */
  async function whenUploaded(): Promise<boolean> {
    void failed.retry()
    while (running.size > 0) await Promise.all(running)
    return !leaving.signal.aborted && failed.files.value.length === 0
  }

  askBeforeLoss(() => running.size > 0)
  onScopeDispose(() => leaving.abort())

  const runningCount = computed(() => running.size)
  /** How many more the page's list may get. */
  const awaitedCount = computed(() => running.size + failed.files.value.length)

  return { upload, uploadOrAsk, whenUploaded, failed, runningCount, awaitedCount }
}
