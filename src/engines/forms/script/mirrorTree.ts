// The worker's copy of the mirror, and all that a script can ask of it. Only texts and numbers pass in and out.
import { is, selectAll, selectOne } from 'css-select'
import render from 'dom-serializer'
import { Document, Element, Text, type AnyNode, type ParentNode } from 'domhandler'
import { textContent } from 'domutils'
import { ROOT_KEY, type Call, type Effects, type MirrorElement } from './protocol'

/** How many characters a script may leave here in one call. The interpreter's memory limit does not reach this far. */
const MOST_WRITTEN = 1_000_000

export type Question = (key: string, first: string, second: string) => unknown

function adopt(parent: ParentNode, children: AnyNode[]): void {
  parent.children = children
  children.forEach((child, index) => {
    Object.assign(child, { parent, prev: children[index - 1] ?? null, next: children[index + 1] ?? null })
  })
}

export function createMirrorTree() {
  const entries = new Map<string, { sent: MirrorElement; element: Element; value?: string }>()
  const keys = new WeakMap<AnyNode, string>()
  const document = new Document([])
  let writes = new Map<string, string>()
  let clicks = new Set<string>()
  let written = 0
  let attributesWritten = 0

  const elementOf = (key: string) => entries.get(key)?.element ?? new Element('div', {})
  const scopeOf = (key: string) => (key === '' ? document : elementOf(key))
  const keyOf = (node: AnyNode | null) => (node && keys.get(node)) ?? null
  const valueOf = (key: string) => entries.get(key)?.value

  function spend(...texts: string[]): void {
    written += texts.join('').length
    if (written + attributesWritten > MOST_WRITTEN) throw new RangeError('The script writes too much')
  }

  function patch({ changed, removed }: Call): void {
    for (const key of removed) entries.delete(key)
    for (const sent of changed) {
      const before = entries.get(sent.key)
      const element = before?.element ?? new Element(sent.tag, {})
      // What the script has marked an element with outlasts a change of its value.
      if (JSON.stringify(before?.sent.attributes) !== JSON.stringify(sent.attributes))
        Object.assign(element.attribs, sent.attributes)
      keys.set(element, sent.key)
      entries.set(sent.key, { sent, element, value: sent.value })
    }
    for (const { key, text, children, tag, value } of changed) {
      const content = tag === 'textarea' ? value : text
      adopt(elementOf(key), content === undefined ? children.map(elementOf) : [new Text(content)])
    }
    adopt(document, [elementOf(ROOT_KEY)])
  }

  /** A new run has lost the last one's listeners, so it must not find the marks that say they are set. */
  function forgetMarks(): void {
    attributesWritten = 0
    for (const entry of entries.values()) {
      entry.element.attribs = { ...entry.sent.attributes }
      entry.value = entry.sent.value
    }
  }

  function takeEffects(): Effects {
    const effects = { writes: [...writes], clicks: [...clicks] }
    ;[writes, clicks, written] = [new Map<string, string>(), new Set<string>(), 0]
    return effects
  }

  const options = { relativeSelector: false, cacheResults: false }
  const questions: Record<string, Question> = {
    all: (key, selector) => selectAll<AnyNode, Element>(selector, scopeOf(key), options).map(keyOf),
    one: (key, selector) => keyOf(selectOne<AnyNode, Element>(selector, scopeOf(key), options)),
    matches: (key, selector) => is<AnyNode, Element>(elementOf(key), selector, options),
    parent: (key) => keyOf(elementOf(key).parent),
    children: (key) => entries.get(key)?.sent.children ?? [],
    tag: (key) => elementOf(key).name,
    text: (key) => textContent(elementOf(key)),
    html: (key) => render(elementOf(key).children, { encodeEntities: 'utf8' }),
    attributes: (key) => elementOf(key).attribs,
    setAttribute(key, name, value) {
      attributesWritten += elementOf(key).attribs[name] === value ? 0 : name.length + value.length
      spend()
      elementOf(key).attribs[name] = value
    },
    removeAttribute: (key, name) => Reflect.deleteProperty(elementOf(key).attribs, name),
    value: valueOf,
    setValue(key, value) {
      spend(value)
      const entry = entries.get(key)
      if (entry?.value !== undefined) entry.value = value
    },
    input(key) {
      const value = valueOf(key)
      if (value !== undefined) writes.set(key, value)
    },
    click(key) {
      if (entries.has(key)) clicks.add(key)
    },
  }

  return { patch, forgetMarks, takeEffects, questions }
}
