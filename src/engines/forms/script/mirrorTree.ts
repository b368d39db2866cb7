// The worker's copy of the mirror, and all that a script can ask of it. Only texts and numbers pass in and out.
import { compile, is, selectAll } from 'css-select'
import { AttributeAction, isTraversal, parse, SelectorType } from 'css-what'
import type { AttributeSelector, Selector } from 'css-what'
import render from 'dom-serializer'
import { Document, Element, Text, type AnyNode, type ParentNode } from 'domhandler'
import { getElementsByTagName, textContent } from 'domutils'
import { ROOT_KEY, type Call, type Effects, type MirrorElement } from './protocol'

/** How many characters a script may leave here in one call. The interpreter's memory limit does not reach this far. */
const MOST_WRITTEN = 1_000_000

export type Question = (key: string, first: string, second: string) => unknown

const INDEXED = ['id', 'class', 'name']

function adopt(parent: ParentNode, children: AnyNode[]): void {
  parent.children = children
  children.forEach((child, index) => {
    Object.assign(child, { parent, prev: children[index - 1] ?? null, next: children[index + 1] ?? null })
  })
}

/** By each id, class and name: its elements, in the document's order. */
function buildIndex(document: Document): Map<string, Element[]> {
  const index = new Map<string, Element[]>()
  for (const element of getElementsByTagName('*', document)) {
    for (const name of INDEXED) {
      const value = element.attribs[name] ?? ''
      for (const word of name === 'class' ? value.split(/\s+/) : [value]) {
        const found = index.get(`${name} ${word}`)
        if (!found) index.set(`${name} ${word}`, [element])
        else if (found.at(-1) !== element) found.push(element)
      }
    }
  }
  return index
}

/** The id, class or name that all matches of a selector bear, if it ends in one. */
function anchorOf(tokens: readonly Selector[]): AttributeSelector | undefined {
  return tokens
    .slice(tokens.map(isTraversal).lastIndexOf(true) + 1)
    .find(
      (token): token is AttributeSelector =>
        token.type === SelectorType.Attribute &&
        INDEXED.includes(token.name) &&
        token.action === (token.name === 'class' ? AttributeAction.Element : AttributeAction.Equals) &&
        token.ignoreCase !== true,
    )
}

const ANYTHING: Selector = { type: SelectorType.Universal, namespace: null }

const isWithin = ({ parent }: AnyNode, scope: ParentNode): boolean =>
  parent !== null && (parent === scope || isWithin(parent, scope))

export function createMirrorTree() {
  const entries = new Map<string, { sent: MirrorElement; element: Element; value?: string }>()
  const keys = new WeakMap<AnyNode, string>()
  const document = new Document([])
  let index: ReturnType<typeof buildIndex> | undefined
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
    index = undefined
    for (const key of removed) entries.delete(key)
    for (const sent of changed) {
      const before = entries.get(sent.key)
      const element = before?.element ?? new Element(sent.tag, {})
      // Attributes that the script has set outlast a change of the element's value.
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

  /** Scripts mark an element that has their listener. A new run begins without listeners, so the marks must go. */
  function forgetMarks(): void {
    attributesWritten = 0
    index = undefined
    for (const entry of entries.values()) {
      entry.element.attribs = { ...entry.sent.attributes }
      entry.value = entry.sent.value
    }
  }

  function takeEffects(): Effects {
    const effects = { writes: [...writes], clicks: [...clicks] }
    writes = new Map<string, string>()
    clicks = new Set<string>()
    written = 0
    return effects
  }

  const options = { relativeSelector: false, cacheResults: false }

  function select(selector: string, scope: ParentNode): Element[] {
    const [tokens = [], ...others] = parse(selector)
    const anchor = others.length === 0 ? anchorOf(tokens) : undefined
    if (!anchor) return selectAll<AnyNode, Element>([tokens, ...others], scope, options)
    index ??= buildIndex(document)
    const rest = tokens.map((token) => (token === anchor ? ANYTHING : token))
    const matches = compile<AnyNode, Element>([rest], options, scope)
    const found = index.get(`${anchor.name} ${anchor.value}`) ?? []
    return found.filter((element) => isWithin(element, scope) && matches(element))
  }

  const questions: Record<string, Question> = {
    all: (key, selector) => select(selector, scopeOf(key)).map(keyOf),
    one: (key, selector) => keyOf(select(selector, scopeOf(key))[0] ?? null),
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
      if (INDEXED.includes(name)) index = undefined
    },
    removeAttribute(key, name) {
      Reflect.deleteProperty(elementOf(key).attribs, name)
      if (INDEXED.includes(name)) index = undefined
    },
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
