import { parseJson } from '@/lib'
import type { StorageTable } from '.'

type Key = keyof StorageTable

/** The keys under which `savedPages.ts` stores pages begin with this. */
export const SAVED_PAGES = 'pagesOf'
/** The keys of the message caches begin with this. */
export const MESSAGE_CACHES = 'kwClass'

/** The browser throws when its storage is full or switched off; neither may stop the app. */
export function tryStorage<T>(use: () => T): T | undefined {
  try {
    return use()
  } catch {
    return undefined
  }
}

/** The values that a full or forbidden storage has refused. They last until the app ends. */
const unsaved = new Map<string, string>()

function remove(key: string): void {
  unsaved.delete(key)
  tryStorage(() => localStorage.removeItem(key))
}

function removeWhere(isDue: (key: string) => boolean): void {
  const keys = [...unsaved.keys(), ...(tryStorage(() => Object.keys(localStorage)) ?? [])]
  keys.filter(isDue).forEach(remove)
}

function write(key: string, text: string): void {
  try {
    localStorage.setItem(key, text)
  } catch {
    // The server has the messages, too. What was entered is only here.
    removeWhere((held) => held.startsWith(MESSAGE_CACHES))
    localStorage.setItem(key, text)
  }
}

/** When `set` returns, `get` gives the new value. A stored value that cannot be parsed counts as absent. */
export const storage = {
  get<K extends Key>(key: K): StorageTable[K] | undefined {
    const text = unsaved.get(key) ?? tryStorage(() => localStorage.getItem(key))
    return (parseJson(text ?? '') ?? undefined) as StorageTable[K] | undefined
  },

  set<K extends Key>(key: K, value: StorageTable[K]): void {
    const text = JSON.stringify(value)
    try {
      write(key, text)
      unsaved.delete(key)
    } catch {
      // The next start must not take the older value for the present one.
      remove(key)
      unsaved.set(key, text)
    }
  },

  remove: remove as (key: Key) => void,
  removeWhere,

  /** Removes everything but the saved pages, which may hold entries that were not sent yet. */
  clear: () => removeWhere((key) => !key.startsWith(SAVED_PAGES)),

  /** In KB, rounded up. */
  currentSize(): number {
    const texts = tryStorage(() => Object.entries<string>(localStorage).flat()) ?? []
    return Math.ceil(new Blob(texts).size / 1024)
  },
}
