// Brings together what a user and others have made of the same data since it was loaded.
import { isEmpty, isNumeric, isObject, isSameData, takeFirst, textOf } from '@/lib'

export interface Versions<Version> {
  loaded: Version
  own: Version
  /** As the server has it now. */
  present: Version
}

/** Gives the same part of each version. */
export const partOf = <Version, Part>(
  { loaded, own, present }: Versions<Version>,
  read: (version: Version) => Part,
): Versions<Part> => ({ loaded: read(loaded), own: read(own), present: read(present) })

type IsSame<Version> = (one: Version, other: Version) => boolean

/** If only the user or only others have changed something, the changed version stands. If both have, `decide` chooses. */
function mergeVersions<Version>(
  versions: Versions<Version>,
  isSame: IsSame<Version>,
  decide: (versions: Versions<Version>) => Version,
): Version {
  const { loaded, own, present } = versions
  if (isSame(loaded, present)) return own
  return isSame(loaded, own) || isSame(own, present) ? present : decide(versions)
}

interface EntryRules<Entry> {
  /** Whether two versions are of one entry. */
  isOne: IsSame<Entry>
  isSame: IsSame<Entry>
  decide: (versions: Versions<Entry | undefined>) => Entry | undefined
}

/** Gives the versions of each entry of the lists. An entry that a version lacks was removed, or had not been added yet. */
function versionsOfEntries<Entry>(
  { loaded, own, present }: Versions<readonly Entry[]>,
  isOne: IsSame<Entry>,
): Versions<Entry | undefined>[] {
  // The versions of an entry are taken out of these lists as they are found, so that none is given twice.
  const left = { loaded: [...loaded], own: [...own], present: [...present] }
  return [...present, ...own, ...loaded]
    .map((entry) => partOf(left, (entries) => takeFirst(entries, (held) => isOne(held, entry))))
    .filter((versions) => Object.values(versions).some((version) => version !== undefined))
}

const orMissing =
  <Entry>(isSame: IsSame<Entry>): IsSame<Entry | undefined> =>
  (one, other) =>
    one !== undefined && other !== undefined ? isSame(one, other) : one === other

/** Merges lists entry by entry, each as `mergeVersions` does. */
export const mergeEntries = <Entry>(
  versions: Versions<readonly Entry[]>,
  { isOne, isSame, decide }: EntryRules<Entry>,
): Entry[] =>
  versionsOfEntries(versions, isOne).flatMap(
    (entry) => mergeVersions<Entry | undefined>(entry, orMissing(isSame), decide) ?? [],
  )

/** Gives the id of a record, or whatever else tells it from the others of its list. */
export type KeyOf = (record: Record<string, unknown>) => unknown

function hasKeys(list: unknown, keyIn: (entry: unknown) => unknown): list is unknown[] {
  if (!Array.isArray(list)) return false
  const keys = list.map(keyIn).filter((key) => key !== '' && ['string', 'number'].includes(typeof key))
  return new Set(keys).size === list.length
}

const idOf: KeyOf = ({ id }) => id

/** Merges records key by key, and lists entry by entry if the entries have ids or are ids. Gives nothing for other data. */
function eachPart(
  versions: Versions<unknown>,
  keyOf: KeyOf,
  mergePart: (part: Versions<unknown>) => unknown,
): unknown {
  const { loaded, own, present } = versions
  const keyIn = (entry: unknown) => (isObject(entry) ? keyOf(entry) : entry)
  if (isObject(loaded) && isObject(own) && isObject(present) && isSameData(keyOf(own), keyOf(present))) {
    const records = { loaded, own, present }
    const keys = Object.keys({ ...present, ...own })
    return Object.fromEntries(keys.map((key) => [key, mergePart(partOf(records, (record) => record[key]))]))
  }
  // A list may have been missing when the record was loaded.
  const lists = { loaded: loaded ?? [], own, present }
  if (!Object.values(lists).every((list) => hasKeys(list, keyIn))) return undefined
  const entries = versionsOfEntries(lists as Versions<unknown[]>, (one, other) => keyIn(one) === keyIn(other))
  return entries.flatMap((entry) => mergePart(entry) ?? [])
}

/** Merges plain data part by part. Where the user and others have changed the same part, the user's own stands. */
export function mergeData<Data>(versions: Versions<Data>, keyOf?: KeyOf): Data
export function mergeData(versions: Versions<unknown>, keyOf = idOf): unknown {
  const mergePart = (part: Versions<unknown>) => mergeData(part, keyOf)
  return mergeVersions(versions, isSameData, () => eachPart(versions, keyOf, mergePart) ?? versions.own)
}

/** Whether `present` holds all of `sent`. The server adds ids, and writes numbers and empty values in its own way. */
export function saysSame(sent: unknown, present: unknown): boolean {
  if (Array.isArray(sent) && sent.length === 0) return isEmpty(present)
  if (Array.isArray(sent))
    return (
      Array.isArray(present) &&
      sent.length === present.length &&
      sent.every((one, at) => saysSame(one, present[at]))
    )
  if (isObject(sent))
    return isObject(present) && Object.keys(sent).every((key) => saysSame(sent[key], present[key]))
  if (typeof present === 'number' && isNumeric(sent)) return Number(sent) === present
  return typeof present !== 'object'
    ? textOf(sent) === textOf(present)
    : present === null && textOf(sent) === ''
}

/** Whether the save of `own` has arrived: merging it again would change nothing. `toForm` gives the part that is sent. */
export const isStored = <Data>(
  versions: Versions<Data>,
  keyOf?: KeyOf,
  toForm = (data: Data): unknown => data,
): boolean => saysSame(toForm(mergeData(versions, keyOf)), toForm(versions.present))
