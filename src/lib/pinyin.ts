import { deepCloneByJSON } from './checks'

interface PinyinGroup<Item> {
  letter: string
  contacts: Item[]
}

/** The groups of an index: "#", then the letters. */
export async function lettersOf<Item extends object>(
  ...asked: Parameters<typeof paixu<Item>>
): Promise<PinyinGroup<Item>[]> {
  return (await paixu(...asked)).sort((a, b) => a.letter.charCodeAt(0) - b.letter.charCodeAt(0))
}

/** Groups items by the first pinyin letter of their name, "#" for the rest, in order of first appearance. */
export async function paixu<Item extends object>(
  items: readonly Item[],
  key?: keyof Item,
  /** As a surname, 单 is "shan" and 查 is "zha". */
  arePeople = true,
): Promise<PinyinGroup<Item>[]> {
  // The table is larger than the rest of the app's start; only the lists with a letter index need it.
  const { pinyin } = await import('pinyin-pro')
  const groups = new Map<string, Item[]>()
  for (const item of items) {
    const { name, username } = item as { name?: string; username?: string }
    const text = key === undefined ? name || username : item[key]
    const first = pinyin(typeof text === 'string' ? text : '', {
      toneType: 'none',
      surname: arePeople ? 'head' : 'off',
    })
    const letter = /^[a-z]/i.exec(first)?.[0].toUpperCase() ?? '#'
    const contacts = groups.get(letter) ?? []
    contacts.push(deepCloneByJSON(item))
    groups.set(letter, contacts)
  }
  return Array.from(groups, ([letter, contacts]) => ({ letter, contacts }))
}
