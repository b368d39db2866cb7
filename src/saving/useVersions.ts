// Knows the versions of what the user edits in a page, and keeps them over a reload. `README.md` explains their names.
import { toRaw } from 'vue'
import { deepCloneByJSON, isObject } from '@/lib'
import { onSuspend, useOwnPage } from '@/shell'
import type { Versions } from './merging'

interface Known<Version> {
  loaded: Version
  /** Stays after the answer was lost, since the save may still arrive. */
  sent?: Version
  /** What a reload has kept, until the page has loaded again. After that, `own` is what `getOwn` gives. */
  own?: Version
}

interface Rules<Version> {
  /** Tells these versions from others that the page keeps. */
  name: string
  /** Gives what stands in the page now. */
  getOwn: () => Version
  /** Whether anything would be lost if the page closed now. */
  isEdited: (versions: Known<Version> & { own: Version }) => boolean
  merge: (versions: Versions<Version>) => Version
  /** Whether `present` has what was sent. It is given as `own`, so that the same rules can merge and compare. */
  isStored: (versions: Versions<Version>) => boolean
  /** The keys of passwords and codes, which are never written down. */
  secrets?: readonly string[]
}

/** `useUnsaved` calls this for plain data, and `useFieldVersions` for the fields of a form. */
export function useVersions<Version>(rules: Rules<Version>) {
  const { name, getOwn, secrets = [] } = rules
  let known = (useOwnPage().takeKept(name) ?? { loaded: getOwn() }) as Known<Version>

  const read = () => ({ own: getOwn(), ...known })
  const isEdited = () => rules.isEdited(read())
  /** Long forms open noticeably later if they are copied through Vue's proxies. */
  const copyOwn = () => deepCloneByJSON(toRaw(getOwn()))

  function withoutSecrets(version: unknown): unknown {
    // A form's fields stay the same objects. The script of an open row editor, which is asked after this, may still write into them.
    if (!isObject(version)) return version
    return Object.fromEntries(Object.entries(version).filter(([key]) => !secrets.includes(key)))
  }

  onSuspend(() => {
    if (!isEdited()) return undefined
    const kept = Object.entries(read()).map(([key, version]) => [key, withoutSecrets(version)] as const)
    return { [name]: Object.fromEntries(kept) }
  })

  /** Gives what the user had entered before a reload, once. The page has to merge it with what it has loaded now. */
  function takeKeptOwn(): Version | undefined {
    const { own, ...others } = known
    known = others
    return own
  }

  const getSent = () => known.sent ?? known.loaded

  /** Whether the server's `present` version has what was sent last. */
  const hasArrived = (present: Version) => rules.isStored({ loaded: known.loaded, own: getSent(), present })

  /** Merges what others have saved since. */
  function mergePresent(present: Version, own = getOwn()): Version {
    // If a save has arrived without an answer, it would otherwise look like a change by others.
    const loaded = hasArrived(present) ? getSent() : known.loaded
    known = { ...known, loaded: deepCloneByJSON(present) }
    return rules.merge({ loaded, own, present })
  }

  /** For what stands in the page now, as it goes out. */
  const noteSending = () => void (known = { ...known, sent: copyOwn() })

  /** What was refused cannot arrive any more, even if a colleague enters the same. */
  const noteRefused = () => void (known = { ...known, sent: undefined })

  /** What stands in the page now is what the server has: the page has just loaded it, or saved it. */
  function noteSaved(): void {
    known = { loaded: copyOwn() }
  }

  return {
    isEdited,
    takeKeptOwn,
    mergePresent,
    noteSending,
    noteRefused,
    noteSaved,
    getSent,
    hasArrived,
    getLoaded: () => known.loaded,
  }
}
