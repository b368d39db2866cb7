import { parseJson } from '@/lib'
import type { StorageTable } from '.'

type Key = keyof StorageTable

/** So begin the keys of what `savedPages.ts` writes down. */
export const SAVED_PAGES = 'pagesOf'

/** The browser throws when its storage is full or switched off; neither may stop the app. */
export function tryStorage<T>(use: () => T): T | undefined {
  try {
    return use()
  } catch {
    return undefined
  }
}

/** A value is in it when `set` returns; one that cannot be read is absent. */
function openStorage(name: 'localStorage' | 'sessionStorage') {
  /** What a full or forbidden storage would not take. It lasts until the app ends. */
  const unsaved = new Map<string, string>()

  function remove(key: string): void {
    unsaved.delete(key)
    tryStorage(() => window[name].removeItem(key))
  }

  return {
    get<K extends Key>(key: K): StorageTable[K] | undefined {
      const text = unsaved.get(key) ?? tryStorage(() => window[name].getItem(key))
      return (parseJson(text ?? '') ?? undefined) as StorageTable[K] | undefined
    },

    set<K extends Key>(key: K, value: StorageTable[K]): void {
      const text = JSON.stringify(value)
      try {
        window[name].setItem(key, text)
        unsaved.delete(key)
      } catch {
        // The next start must not take the older value for the present one.
        remove(key)
        unsaved.set(key, text)
      }
    },

    remove: remove as (key: Key) => void,

    removeWhere(isDue: (key: string) => boolean): void {
      const keys = [...unsaved.keys(), ...(tryStorage(() => Object.keys(window[name])) ?? [])]
      keys.filter(isDue).forEach(remove)
    },
  }
}

/** Outlives a reload, but neither the tab nor an app that a phone has ended. */
export const tabStorage = openStorage('sessionStorage')
const deviceStorage = openStorage('localStorage')

/** The device's key-value storage. */
export const storage = {
  ...deviceStorage,

  /** Everything but what somebody has entered and not sent yet. */
  clear: () => deviceStorage.removeWhere((key) => !key.startsWith(SAVED_PAGES)),

  /** In KB, rounded up. */
  currentSize(): number {
    const texts = tryStorage(() => Object.entries<string>(localStorage).flat()) ?? []
    return Math.ceil(new Blob(texts).size / 1024)
  },
}
