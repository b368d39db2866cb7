// What the person picker answers with.
import type { AddressEntry } from '@/server'
import { entriesOf, isLeaf } from './addressBook'

export interface PickedPerson extends AddressEntry {
  /** The department under which the person was picked. Both texts are empty at the top of the tree. */
  pObj: { depart_id: string; depart_name: string }
}

interface PickedDepartment {
  depart_id: string
  depart_name: string
  child: PickedPerson[]
  /** People who join the department later are included, too. */
  isJoin: 1
}

export interface PersonPickResult {
  person: PickedPerson[]
  /** The same people by department. */
  depart: PickedDepartment[]
}

const keyOf = ({ user_id, id }: AddressEntry) => user_id ?? id

/** The order that the servers expect: first whole numbers, from the lowest up, then all other keys as they come. */
function inKeyOrder<Item>(items: readonly Item[], keyOfItem: (item: Item) => string): Item[] {
  const isNumber = (item: Item) => /^\d+$/.test(keyOfItem(item))
  const numbered = items.filter(isNumber).sort((a, b) => Number(keyOfItem(a)) - Number(keyOfItem(b)))
  return [...numbered, ...items.filter((item) => !isNumber(item))]
}

/**
 * Finds the chosen entries in the tree, and adds to them what only `chosen` knows about them. Somebody who has left the
 * company stays chosen.
 */
export function chosenIn(
  tree: readonly AddressEntry[],
  chosen: readonly Partial<AddressEntry>[],
): AddressEntry[] {
  const entries = entriesOf(tree).filter(isLeaf)
  const byKey = new Map(entries.map((entry) => [entry.user_id, entry]))
  const byId = new Map(entries.map((entry) => [entry.id, entry]))
  return chosen.map((given) => {
    // A member's id may well be somebody else's user id.
    const found = given.user_id === undefined ? byId.get(given.id ?? '') : byKey.get(given.user_id)
    return found ? Object.assign(found, { ...given, ...found }) : { id: '', ...given }
  })
}

export function pickResult(tree: readonly AddressEntry[], picked: readonly AddressEntry[]): PersonPickResult {
  const homes = new Map<AddressEntry, AddressEntry>()
  for (const department of entriesOf(tree))
    for (const entry of department.child ?? []) homes.set(entry, department)

  const person = inKeyOrder(picked, keyOf).map((entry): PickedPerson => {
    const { id = '', depart_id = id, depart_name = '' } = homes.get(entry) ?? {}
    return { ...entry, pObj: { depart_id, depart_name } }
  })
  const groups = new Map<string, PickedDepartment>()
  for (const one of person) {
    const group = groups.get(one.pObj.depart_id) ?? { ...one.pObj, child: [], isJoin: 1 }
    groups.set(group.depart_id, group)
    group.child.push(one)
  }
  return { person, depart: inKeyOrder([...groups.values()], ({ depart_id }) => depart_id) }
}
