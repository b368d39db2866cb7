import { computed, onScopeDispose, shallowReactive } from 'vue'
import { askBeforeLoss } from '@/saving'
import { reportUnhandled } from '@/server'
import { holdMask, noteUpload } from '@/shell'
import { isSure, popup } from '@/store'
import { takeTurns } from './takeTurns'
import { useFailedFiles } from './useFailedFiles'

/**
 * The uploads of a page. `store` uploads one file and adds it to the page's list, or throws. The page may have got another
 * list by then, and `list.push(await …)` would add the file to the old one. A failure does not stop the others. When the page
 * closes, the running uploads are aborted, so that no file is registered for the next company or user.
 */
export function useUploads(store: (file: File, signal: AbortSignal) => Promise<unknown>, maskTitle?: string) {
  const running = shallowReactive(new Set<Promise<boolean>>())
  const failed = useFailedFiles(upload)
  const leaving = new AbortController()
  const inTurn = takeTurns()

  async function run(file: File): Promise<boolean> {
    const mask = maskTitle === undefined ? undefined : holdMask(maskTitle)
    try {
      await inTurn(() => store(file, leaving.signal))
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

  /** Waits for these files, and tells whether all have arrived. The page has to show the `failed` ones by `FailedFiles`. */
  async function upload(files: readonly File[]): Promise<boolean> {
    return (await Promise.all(files.map(start))).every(Boolean)
  }

  /** For a page without `FailedFiles`: asks the user to try again, until all pictures have arrived or are given up. */
  async function uploadOrAsk(pictures: readonly File[]): Promise<boolean> {
    let haveArrived = await upload(pictures)
    while (failed.files.value.length > 0) {
      await popup.whenFailuresRead()
      const left = failed.files.value
      const content = `${left.length}张图片上传失败`
      const isWanted = await isSure(content, { confirmText: '重试', cancelText: '放弃' })
      failed.files.value = []
      if (isWanted) haveArrived = await upload(left)
    }
    return haveArrived
  }

  /**
   * For a save: sends the failed files again, and waits behind the mask for all uploads. Gives false if a file has failed once
   * more, or if the user has left the page meanwhile. Then nothing must be saved.
   */
  async function whenUploaded(): Promise<boolean> {
    void failed.retry()
    const mask = running.size > 0 ? holdMask('正在上传') : undefined
    while (running.size > 0) await Promise.all(running)
    mask?.release()
    return !leaving.signal.aborted && failed.files.value.length === 0
  }

  const runningCount = computed(() => running.size)
  /** How many more files the page's list may get. */
  const awaitedCount = computed(() => running.size + failed.files.value.length)

  askBeforeLoss(() => awaitedCount.value > 0)
  onScopeDispose(() => leaving.abort())

  return { upload, uploadOrAsk, whenUploaded, failed, runningCount, awaitedCount }
}
