// The calls by which a script reads and changes the elements that it sees. Only texts and numbers pass in and out.
import { readAmount, toDecimal, toFixedCopy } from '@/lib'

/** How many characters a script may add to the elements in one run. The limit of its own memory does not reach this far. */
const MOST_ADDED = 10_000_000

export type Answer = (call: string, key: string, first: string, second: string) => unknown

const isInput = (element: Element) =>
  element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement

/** Takes no "NaN", which an empty price may lead to. What is left of 0.3 - 0.2 - 0.1, "-2.8e-17", is 0. Any other text stays. */
function numberIn(text: string): string {
  if (/NaN|Infinity/.test(text)) return ''
  return toDecimal(text) && !readAmount(text) ? toFixedCopy(text) : text
}

const localText = (method: string, number: string, format: string): string => {
  const [locale, options] = JSON.parse(format) as [string | null, object | null]
  const [type, name = ''] = method.split(' ')
  const args = [locale ?? 'zh-CN', options ?? undefined] as const
  if (type === 'Number') return Number(number).toLocaleString(...args)
  const date = new Date(Number(number))
  if (name === 'toLocaleDateString') return date.toLocaleDateString(...args)
  return name === 'toLocaleTimeString' ? date.toLocaleTimeString(...args) : date.toLocaleString(...args)
}

/** `page` holds the elements. The script calls each by a key, which it gets with an answer. */
export function createDomCalls(page: ParentNode) {
  const elements = new Map<string, Element>()
  const keys = new WeakMap<Element, string>()
  let added = 0

  function keyOf(element: Element): string {
    const key = keys.get(element) ?? String(elements.size + 1)
    keys.set(element, key)
    elements.set(key, element)
    return key
  }

  const valueOf = (element: Element) => (isInput(element) ? element.value : null)

  const tell = (element: Element | null) => element && [keyOf(element), valueOf(element)]

  function find(key: string): Element {
    const element = elements.get(key)
    if (!element) throw new Error('There is no such element')
    return element
  }

  /** What is replaced does not count: at each key, a script may write all amounts of a long table anew. */
  function spend(text: string, replaced = ''): void {
    added += text.length - replaced.length
    if (added > MOST_ADDED) throw new RangeError('The script writes too much')
  }

  const calls = new Map(
    Object.entries<(key: string, first: string, second: string) => unknown>({
      all: (key, selector) => Array.from((elements.get(key) ?? page).querySelectorAll(selector), tell),
      one: (key, selector) => tell((elements.get(key) ?? page).querySelector(selector)),
      matches: (key, selector) => find(key).matches(selector),
      parent: (key) => tell(find(key).parentElement),
      children: (key) => Array.from(find(key).children, tell),
      tag: (key) => find(key).tagName,
      text: (key) => find(key).textContent,
      html: (key) => find(key).innerHTML,
      attribute: (key, name) => find(key).getAttribute(name),
      attributes: (key) =>
        Object.fromEntries(Array.from(find(key).attributes, ({ name, value }) => [name, value])),
      setAttribute(key, name, value) {
        spend(name + value)
        find(key).setAttribute(name, value)
      },
      removeAttribute: (key, name) => find(key).removeAttribute(name),
      value: (key) => valueOf(find(key)),
      setValue(key, value) {
        const element = find(key)
        if (!isInput(element)) return
        const text = element.inputMode === 'decimal' ? numberIn(value) : value
        spend(text, element.value)
        element.value = text
      },
      /** The form takes what an input holds, or removes a card. */
      dispatch: (key, type) => find(key).dispatchEvent(new Event(type)),
      localText,
      fault: (text) => console.warn(`A form's script has failed: ${text}`),
    }),
  )
  const answer: Answer = (call, ...rest) => calls.get(call)?.(...rest)

  return { answer, keyOf }
}
