// The tree of departments, people and roles, and the one set of ticks over it.
import { shallowRef, triggerRef } from 'vue'
import type { AddressEntry } from '@/server'

export const nameOf = ({ username, depart_name, role_name }: AddressEntry) =>
  username ?? depart_name ?? role_name ?? ''

/** A person and a department may share an id, and so may a user and a member. A person in two departments counts once. */
function identityOf(entry: AddressEntry): string {
  if (entry.username !== undefined)
    return entry.user_id === undefined ? `member ${entry.id}` : `user ${entry.user_id}`
  return entry.role_name === undefined
    ? `department ${entry.depart_id ?? entry.id}`
    : `role ${entry.role_id ?? entry.id}`
}

/** Every entry at any depth, in the order of the tree. */
export function entriesOf(level: readonly AddressEntry[]): AddressEntry[] {
  return level.flatMap((entry) => [entry, ...entriesOf(entry.child ?? [])])
}

/** A person or a role. A department without people may come without a list of them. */
export const isLeaf = ({ username, role_name }: AddressEntry) => (username ?? role_name) !== undefined

export function searchPeople(entries: readonly AddressEntry[], keyword: string): AddressEntry[] {
  return entries.filter(({ username }) => username?.includes(keyword))
}

export function createAddressTicks() {
  /** One ref for all ticks, since thousands of them may change at once. */
  const ticked = shallowRef(new Map<string, AddressEntry>())

  return {
    has: (entry: AddressEntry) => ticked.value.has(identityOf(entry)),
    set(entries: readonly AddressEntry[], isTicked: boolean) {
      for (const entry of entries) {
        if (isTicked) ticked.value.set(identityOf(entry), entry)
        else ticked.value.delete(identityOf(entry))
      }
      triggerRef(ticked)
    },
    clear: () => void (ticked.value = new Map()),
    /** In the order in which they were ticked. */
    list: () => [...ticked.value.values()],
  }
}

export type AddressTicks = ReturnType<typeof createAddressTicks>
