import { entriesOf } from '@/engines/people'
import type { AddressEntry } from '@/server'
import { openForResult } from '@/shell'
import { isSure } from '@/store'

const MANY = 20

interface Person {
  user_id: string
  username: string
  avatar?: string
}

/** Keeps the first item of each id. */
export function withoutRepeats<Item>(items: readonly Item[], idOf: (item: Item) => string | number): Item[] {
  const ids = new Set<string>()
  return items.filter((item) => !ids.has(String(idOf(item))) && ids.add(String(idOf(item))))
}

/** The ticked people, and all those in the ticked departments. */
export function peopleOf(ticked: readonly AddressEntry[]): Person[] {
  const people = entriesOf(ticked).flatMap(({ id: user_id, username, avatar }) =>
    username ? [{ user_id, username, avatar }] : [],
  )
  return withoutRepeats(people, ({ user_id }) => user_id)
}

/** Opens the address book. Gives nothing when the user just comes back. */
export async function choosePeople(): Promise<Person[] | undefined> {
  const answer = await openForResult('pages/workbench/bringbackList')
  const people = answer?.value && peopleOf(answer.value)
  // One slip ticks a whole department, and each of its people would have to be taken out again by hand.
  const isMeant = !people || people.length <= MANY || (await isSure(`确认选择${people.length}人吗？`))
  return isMeant ? people : undefined
}
