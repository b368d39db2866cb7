// Runs inside the interpreter before each script, and gives it a document. `ask` is its one way out (domCalls.ts).
// This file is handed over as text, so it imports nothing.
/* exported setUp */
function setUp(host) {
  const { parse, stringify } = JSON
  function ask(...call) {
    const [answer, fault] = parse(host(stringify(call.map(String))))
    if (fault) throw new Error(fault)
    return answer
  }

  /** As in a browser, a listener or a timer that throws does not stop the others, and the console tells of it. */
  function guarded(run) {
    try {
      run()
    } catch (error) {
      if (error instanceof InternalError) throw error
      ask('fault', error)
    }
  }

  class Event {
    constructor(type, init) {
      Object.assign(this, { bubbles: false, isComposing: false }, init, { type })
    }
    initEvent(type, bubbles) {
      Object.assign(this, { type, bubbles })
    }
    preventDefault() {}
    stopPropagation() {
      this.cancelBubble = true
    }
    stopImmediatePropagation() {
      this.cancelBubble = true
    }
  }

  const pathFrom = (node) => (node ? [node, ...pathFrom(node.parentNode)] : [])

  class EventTarget {
    #listeners = []

    addEventListener(type, listener, options) {
      const capture = options === true || Boolean(options?.capture)
      this.removeEventListener(type, listener, capture)
      this.#listeners.push({ type, listener, capture, once: options?.once })
    }

    removeEventListener(type, listener, options) {
      const capture = options === true || Boolean(options?.capture)
      this.#listeners = this.#listeners.filter(
        (held) => held.type !== type || held.listener !== listener || held.capture !== capture,
      )
    }

    #notify(event, capture) {
      if (event.cancelBubble) return
      event.currentTarget = this
      for (const held of [...this.#listeners]) {
        if (held.type !== event.type || held.capture !== capture) continue
        if (held.once) this.removeEventListener(held.type, held.listener, capture)
        guarded(() => held.listener.call(this, event))
      }
      if (!capture) guarded(() => this[`on${event.type}`]?.(event))
    }

    dispatchEvent(event) {
      // The form takes the value before any listener of the script hears of it.
      if (this instanceof Element && !event.isTrusted) {
        values.clear()
        if (event.type === 'click' || (event.type === 'input' && !event.isComposing))
          ask('dispatch', this.key, event.type)
      }
      const path = pathFrom(this)
      Object.assign(event, { target: this, srcElement: this, cancelBubble: false })
      for (const node of [...path].reverse()) node.#notify(event, true)
      for (const node of event.bubbles ? path : [this]) node.#notify(event, false)
      return true
    }
  }

  const elements = new Map()
  function elementOf(key) {
    if (!elements.has(key)) elements.set(key, new Element(key))
    return elements.get(key)
  }

  /** The elements' values by key, as far as they are known. Whatever may change one of them clears this. */
  const values = new Map()

  /** With an element comes its value, since each question takes long and most scripts ask for that next. */
  function wrap(found) {
    if (!found) return null
    const [key, value] = found
    values.set(key, value)
    return elementOf(key)
  }

  function listOf(found) {
    const list = found.map(wrap)
    return Object.defineProperty(list, 'item', { value: (index) => list[index] ?? null })
  }

  const withAttribute = (name, operator, value) => `[${name}${operator}${stringify(String(value))}]`

  class Node extends EventTarget {
    constructor(key) {
      super()
      this.key = key
    }
    querySelector(selector) {
      return wrap(ask('one', this.key, selector))
    }
    querySelectorAll(selector) {
      return listOf(ask('all', this.key, selector))
    }
    getElementsByClassName(names) {
      const wanted = String(names).trim().split(/\s+/)
      return this.querySelectorAll(wanted.map((name) => withAttribute('class', '~=', name)).join(''))
    }
    getElementsByTagName(tag) {
      return this.querySelectorAll(tag)
    }
    contains(other) {
      return other != null && (other === this || this.contains(other.parentNode))
    }
  }

  const dataName = (name) => `data-${String(name).replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`)}`

  class Element extends Node {
    nodeType = 1
    // A script cannot change the form's look, but it must not fail when it tries.
    style = {}

    get tagName() {
      return ask('tag', this.key)
    }
    get value() {
      return (values.has(this.key) ? values.get(this.key) : ask('value', this.key)) ?? undefined
    }
    set value(value) {
      values.clear()
      ask('setValue', this.key, value === null ? '' : String(value))
    }
    get checked() {
      return this.hasAttribute('checked')
    }
    get textContent() {
      return ask('text', this.key)
    }
    get innerHTML() {
      return ask('html', this.key)
    }

    getAttribute(name) {
      return ask('attribute', this.key, name)
    }
    hasAttribute(name) {
      return this.getAttribute(name) !== null
    }
    setAttribute(name, value) {
      ask('setAttribute', this.key, name, value)
    }
    removeAttribute(name) {
      ask('removeAttribute', this.key, name)
    }
    get attributes() {
      const list = Object.entries(ask('attributes', this.key)).map(([name, value]) => ({ name, value }))
      return Object.assign(list, Object.fromEntries(list.map((attribute) => [attribute.name, attribute])))
    }
    get id() {
      return this.getAttribute('id') ?? ''
    }
    get className() {
      return this.getAttribute('class') ?? ''
    }
    set className(names) {
      this.setAttribute('class', names)
    }
    get classList() {
      const names = () => this.className.split(/\s+/).filter(Boolean)
      const contains = (name) => names().includes(name)
      const add = (...added) => (this.className = [...new Set([...names(), ...added])].join(' '))
      const remove = (...gone) =>
        (this.className = names()
          .filter((name) => !gone.includes(name))
          .join(' '))
      const toggle = (name, isOn = !contains(name)) => ((isOn ? add : remove)(name), isOn)
      return Object.assign(names(), { contains, add, remove, toggle })
    }
    get dataset() {
      const get = (_, name) => this.getAttribute(dataName(name)) ?? undefined
      const set = (_, name, value) => (this.setAttribute(dataName(name), value), true)
      return new Proxy({}, { get, set })
    }

    matches(selector) {
      return ask('matches', this.key, selector)
    }
    closest(selector) {
      return this.matches(selector) ? this : (this.parentElement?.closest(selector) ?? null)
    }
    get parentElement() {
      return wrap(ask('parent', this.key))
    }
    get parentNode() {
      return this.parentElement ?? document
    }
    get children() {
      return listOf(ask('children', this.key))
    }
    get firstElementChild() {
      return this.children.at(0) ?? null
    }
    get lastElementChild() {
      return this.children.at(-1) ?? null
    }
    #sibling(step) {
      const siblings = this.parentElement?.children ?? []
      return siblings[siblings.indexOf(this) + step] ?? null
    }
    get nextElementSibling() {
      return this.#sibling(1)
    }
    get previousElementSibling() {
      return this.#sibling(-1)
    }

    click() {
      this.dispatchEvent(new Event('click', { bubbles: true }))
    }
    focus() {}
    blur() {}
  }

  // The mirror has no nodes but elements, and hides no text.
  const SAME = {
    nodeName: 'tagName',
    innerText: 'textContent',
    childNodes: 'children',
    firstChild: 'firstElementChild',
    lastChild: 'lastElementChild',
    nextSibling: 'nextElementSibling',
    previousSibling: 'previousElementSibling',
  }
  for (const [name, same] of Object.entries(SAME))
    Object.defineProperty(Element.prototype, name, Object.getOwnPropertyDescriptor(Element.prototype, same))

  const document = Object.assign(new Node(''), {
    readyState: 'complete',
    getElementById: (id) => document.querySelector(withAttribute('id', '=', id)),
    getElementsByName: (name) => document.querySelectorAll(withAttribute('name', '=', name)),
    createEvent: () => new Event(''),
  })
  document.body = document.documentElement = document

  // The page keeps the clock: it asks for a tick when the next timer is due. Before a save it asks earlier, and that moves the
  // clock ahead. If it did not, a quick chain of timers would never let the slower ones have their turn. `Date` moves along: many a
  // script looks there whether its pause is over, and else waits on.
  const timers = new Map()
  let lastTimer = 0
  let ahead = 0
  const realNow = Date.now
  const now = () => realNow() + ahead
  Date.now = now
  globalThis.Date = new Proxy(Date, {
    construct: (type, args, made) => Reflect.construct(type, args.length > 0 ? args : [now()], made),
  })
  const startTimer =
    (repeats) =>
    (run, delay, ...args) => {
      const wait = Math.max(Number(delay) || 0, 0)
      timers.set(++lastTimer, { run: () => run(...args), wait, repeats, due: now() + wait })
      return lastTimer
    }
  const clearTimer = (id) => void timers.delete(id)
  const byDueTime = () => [...timers].sort(([, a], [, b]) => a.due - b.due)

  function tick() {
    values.clear()
    const waiting = byDueTime()
    ahead += Math.max((waiting[0]?.[1].due ?? 0) - now(), 0)
    const until = now()
    for (const [id, timer] of waiting) {
      if (timer.due > until || !timers.has(id)) continue
      if (timer.repeats) timer.due = until + timer.wait
      else timers.delete(id)
      guarded(timer.run)
    }
  }

  // The interpreter knows no language's way of writing numbers and dates.
  function localize(type, method) {
    type.prototype[method] = function (locale, options) {
      return ask('localText', `${type.name} ${method}`, Number(this), stringify([locale, options]))
    }
  }
  localize(Number, 'toLocaleString')
  for (const method of ['toLocaleString', 'toLocaleDateString', 'toLocaleTimeString']) localize(Date, method)

  const silent = () => undefined
  Object.assign(globalThis, {
    window: globalThis,
    self: globalThis,
    document,
    Event,
    CustomEvent: class CustomEvent extends Event {},
    InputEvent: class InputEvent extends Event {},
    setTimeout: startTimer(false),
    setInterval: startTimer(true),
    clearTimeout: clearTimer,
    clearInterval: clearTimer,
    addEventListener: document.addEventListener.bind(document),
    removeEventListener: document.removeEventListener.bind(document),
    console: { log: silent, info: silent, warn: silent, error: silent, debug: silent },
  })

  function event(type, key) {
    values.clear()
    const target = elementOf(key)
    const fire = (name, bubbles) => target.dispatchEvent(new Event(name, { bubbles, isTrusted: true }))
    const bubbling = { focus: 'focusin', blur: 'focusout' }[type]
    fire(type, !bubbling)
    if (bubbling) fire(bubbling, true)
  }

  function state() {
    const waiting = byDueTime().map(([, timer]) => timer)
    return stringify({
      nextTimer: waiting[0] && waiting[0].due - ahead,
      hasShortTimeout: waiting.some(({ repeats, wait }) => !repeats && wait < 1000),
    })
  }

  return { event, tick, state }
}
