import { parseJson } from '@/lib'
import type { StorageTable } from '.'

type Key = keyof StorageTable

/** So begin the keys of what `savedPages.ts` writes down. */
export const SAVED_PAGES = 'pagesOf'

/** What a full or forbidden storage would not take. It lasts until the app ends. */
const unsaved = new Map<string, string>()

/** The browser throws when its storage is full or switched off; neither may stop the app. */
export function tryStorage<T>(use: () => T): T | undefined {
  try {
    return use()
  } catch {
    return undefined
  }
}

function remove(key: string): void {
  unsaved.delete(key)
  tryStorage(() => localStorage.removeItem(key))
}

function removeWhere(isDue: (key: string) => boolean): void {
  const keys = [...unsaved.keys(), ...(tryStorage(() => Object.keys(localStorage)) ?? [])]
  keys.filter(isDue).forEach(remove)
}

/** The device's key-value storage. A value is in it when `set` returns; one that cannot be read is absent. */
export const storage = {
  get<K extends Key>(key: K): StorageTable[K] | undefined {
    const text = unsaved.get(key) ?? tryStorage(() => localStorage.getItem(key))
    return (parseJson(text ?? '') ?? undefined) as StorageTable[K] | undefined
  },

  set<K extends Key>(key: K, value: StorageTable[K]): void {
    const text = JSON.stringify(value)
    try {
      localStorage.setItem(key, text)
      unsaved.delete(key)
    } catch {
      // The next start must not take the older value for the present one.
      remove(key)
      unsaved.set(key, text)
    }
  },

  remove: remove as (key: Key) => void,

  removeWhere,

  /** Everything but what somebody has entered and not sent yet. */
  clear: () => removeWhere((key) => !key.startsWith(SAVED_PAGES)),

  /** In KB, rounded up. */
  currentSize(): number {
    const texts = tryStorage(() => Object.entries<string>(localStorage).flat()) ?? []
    return Math.ceil(new Blob(texts).size / 1024)
  },
}
