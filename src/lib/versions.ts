// Brings together what a user and others have made of the same data since it was loaded.
import { isObject } from './checks'

export interface Versions<Version> {
  loaded: Version
  own: Version
  /** As the server has it now. */
  present: Version
}

type IsSame<Version> = (one: Version, other: Version) => boolean

/** A change wins over none. Where both have made one, it is for `decide`. */
export function mergeVersions<Version>(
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

/** The same for each entry of a list. One that is missing has been removed, or not been added yet. */
export function mergeEntries<Entry>(
  { loaded, own, present }: Versions<readonly Entry[]>,
  { isOne, isSame, decide }: EntryRules<Entry>,
): Entry[] {
  const find = (entries: readonly Entry[], wanted: Entry) => entries.find((entry) => isOne(entry, wanted))
  const isLeft = (one?: Entry, other?: Entry) =>
    one !== undefined && other !== undefined ? isSame(one, other) : one === other

  const added = own.filter((entry) => !find(present, entry))
  return [
    ...present.map((entry) => ({ loaded: find(loaded, entry), own: find(own, entry), present: entry })),
    ...added.map((entry) => ({ loaded: find(loaded, entry), own: entry, present: undefined })),
  ].flatMap((versions) => mergeVersions<Entry | undefined>(versions, isLeft, decide) ?? [])
}

/** The same for what never changes, such as files or people: each is in the list or it is not. */
export const mergeMembers = <Entry>(
  versions: Versions<readonly Entry[]>,
  idOf: (entry: Entry) => unknown,
): Entry[] =>
  mergeEntries(versions, {
    isOne: (entry, other) => idOf(entry) === idOf(other),
    isSame: () => true,
    decide: ({ own }) => own,
  })

export const isSameData = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/** Gives what tells one record from others, if anything does. */
export type KeyOf = (record: Record<string, unknown>) => unknown

function hasKeys(list: unknown, keyIn: (entry: unknown) => unknown): list is unknown[] {
  if (!Array.isArray(list)) return false
  const keys = list.map(keyIn).filter((key) => key !== '' && ['string', 'number'].includes(typeof key))
  return new Set(keys).size === list.length
}

/**
 * The same for plain data. Records are followed field by field, and lists entry by entry if these have keys or are ids.
 * Where both have changed the same, the user's own stands.
 */
export function mergeData<Data>(versions: Versions<Data>, keyOf?: KeyOf): Data
export function mergeData(versions: Versions<unknown>, keyOf: KeyOf = ({ id }) => id): unknown {
  const { loaded, own, present } = versions
  const keyIn = (entry: unknown) => (isObject(entry) ? keyOf(entry) : entry)
  if (isObject(loaded) && isObject(own) && isObject(present) && isSameData(keyOf(own), keyOf(present))) {
    const keys = Object.keys({ ...present, ...own })
    return Object.fromEntries(
      keys.map((key) => [
        key,
        mergeData({ loaded: loaded[key], own: own[key], present: present[key] }, keyOf),
      ]),
    )
  }
  if ([loaded, own, present].every((list) => hasKeys(list, keyIn))) {
    return mergeEntries<unknown>(versions as Versions<unknown[]>, {
      isOne: (one, other) => keyIn(one) === keyIn(other),
      isSame: isSameData,
      decide: (entry) => (entry.own && entry.present ? mergeData(entry, keyOf) : entry.own),
    })
  }
  return mergeVersions(versions, isSameData, () => own)
}
