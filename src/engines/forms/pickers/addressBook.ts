// The tree of departments, people and roles, and the one set of ticks over it.
import { shallowReactive } from 'vue'
import type { AddressEntry } from '@/server'

export const nameOf = ({ username, depart_name, role_name }: AddressEntry) =>
  username ?? depart_name ?? role_name ?? ''

/** A person and a department may have the same id. A person in two departments is still one. */
function identityOf(entry: AddressEntry): string {
  if (entry.username !== undefined) return `person ${entry.user_id ?? entry.id}`
  return entry.role_name === undefined
    ? `department ${entry.depart_id ?? entry.id}`
    : `role ${entry.role_id ?? entry.id}`
}

/** Every entry at any depth, in the order of the tree. */
export function entriesOf(level: readonly AddressEntry[], found: AddressEntry[] = []): AddressEntry[] {
  for (const entry of level) {
    found.push(entry)
    if (entry.child) entriesOf(entry.child, found)
  }
  return found
}

export function searchPeople(entries: readonly AddressEntry[], keyword: string): AddressEntry[] {
  return entries.filter(({ username }) => username?.includes(keyword))
}

export function createTicks() {
  const ticked = shallowReactive(new Map<string, AddressEntry>())
  return {
    has: (entry: AddressEntry) => ticked.has(identityOf(entry)),
    add: (entry: AddressEntry) => void ticked.set(identityOf(entry), entry),
    delete: (entry: AddressEntry) => ticked.delete(identityOf(entry)),
    clear: () => ticked.clear(),
    /** In the order in which they were ticked. */
    list: () => [...ticked.values()],
  }
}

export type Ticks = ReturnType<typeof createTicks>

export function countText(entries: readonly AddressEntry[]): string {
  const people = entries.filter(({ username }) => username !== undefined).length
  return `${people}人、${entries.length - people}部门`
}

/** Level by level: first those that were opened, in that order, then the ticks that only a search has reached. */
export function inOrderOfOpening(ticks: Ticks, opened: readonly (readonly AddressEntry[])[]): AddressEntry[] {
  const ordered = createTicks()
  for (const entry of [...opened.flat().filter(ticks.has), ...ticks.list()]) ordered.add(entry)
  return ordered.list()
}
