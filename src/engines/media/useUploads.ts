import { computed, onScopeDispose, shallowReactive } from 'vue'
import { reportUnhandled } from '@/server'
import { holdMask, noteUpload } from '@/shell'

/**
 * A page's uploads. `store` takes one file all the way, into the page's list, and fails by throwing. Files run side
 * by side and each ends once, whatever becomes of the others. Those still running when the page goes are aborted,
 * so that none is registered for the next company or user.
 */
export function useUploads(store: (file: File, signal: AbortSignal) => Promise<unknown>, maskTitle?: string) {
  const running = shallowReactive(new Set<Promise<boolean>>())
  const leaving = new AbortController()

  async function run(file: File): Promise<boolean> {
    const mask = maskTitle === undefined ? undefined : holdMask(maskTitle)
    try {
      await store(file, leaving.signal)
      return true
    } catch (error) {
      reportUnhandled(error)
      return false
    } finally {
      mask?.release()
    }
  }

  function start(file: File): Promise<boolean> {
    const ending: Promise<boolean> = run(file)
      .finally(noteUpload(file.name))
      .finally(() => running.delete(ending))
    running.add(ending)
    return ending
  }

  /** Ends when these files have, and tells whether all arrived. */
  async function upload(files: readonly File[]): Promise<boolean> {
    return (await Promise.all(files.map(start))).every(Boolean)
  }

  /** For a save: waits until nothing runs any more, and tells whether all that it waited for arrived. */
  async function whenUploaded(): Promise<boolean> {
    const results: boolean[] = []
    while (running.size > 0) results.push(...(await Promise.all(running)))
    return results.every(Boolean)
  }

  onScopeDispose(() => leaving.abort())

  return { upload, whenUploaded, runningCount: computed(() => running.size) }
}
