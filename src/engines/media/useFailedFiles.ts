import { markRaw, onWatcherCleanup, shallowRef, watch } from 'vue'
import { noteUpload } from '@/shell'

/** Lets the user choose these files again, should the app end while they are in the list. */
export function noteUnsent(listFiles: () => readonly File[]): void {
  watch(
    listFiles,
    (files) => {
      const endings = files.map(({ name }) => noteUpload(name))
      onWatcherCleanup(() => endings.forEach((end) => end()))
    },
    { flush: 'sync' },
  )
}

/**
 * Files that could not be sent. A photo that was just taken may be nowhere else, so they stay until they have arrived or
 * the user gives them up. `FailedFiles` draws them. The caller has to ask the user before they are lost.
 */
export function useFailedFiles(send: (files: readonly File[]) => unknown) {
  const files = shallowRef<readonly File[]>([])

  const add = (...more: File[]) => void (files.value = [...files.value, ...more])
  /** Compares name and size, since a file that is chosen once more is a new object. */
  const drop = ({ name, size }: File) =>
    void (files.value = files.value.filter((held) => held.name !== name || held.size !== size))

  async function retry(): Promise<void> {
    const again = files.value
    files.value = []
    if (again.length > 0) await send(again)
  }

  noteUnsent(() => files.value)

  return markRaw({ files, add, drop, retry })
}

export type FailedUploads = ReturnType<typeof useFailedFiles>
