import DOMPurify from 'dompurify'
import { pictureName } from '../pictures/pictureName'
import { allowedStyles } from './styles'

const TAGS = `a b blockquote br caption center code col colgroup dd del div dl dt em figcaption figure font
  h1 h2 h3 h4 h5 h6 hr i img ins li mark ol p pre s section small source span strike strong sub sup
  table tbody td tfoot th thead tr u ul video`.split(/\s+/)

// No class, id or name: markup must not borrow the app's styles or shadow its elements.
const ATTRIBUTES =
  'align alt color colspan controls height href poster rowspan span src start style title width'.split(' ')

export function isAllowedAddress(address: string, isPicture: boolean): boolean {
  try {
    const { protocol, pathname } = new URL(address, 'https://relative.invalid/')
    if (protocol === 'data:') return isPicture && pathname.startsWith('image/')
    return ['http:', 'https:', 'tel:'].includes(protocol)
  } catch {
    return false
  }
}

function keepAllowedStyles(element: HTMLElement): void {
  const kept = allowedStyles(element.getAttribute('style') ?? '')
  element.removeAttribute('style')
  for (const [name, value] of Object.entries(kept)) element.style.setProperty(name, value)
}

function tame(element: Element): void {
  if (element.hasAttribute('style')) keepAllowedStyles(element as HTMLElement)
  for (const name of ['href', 'src', 'poster']) {
    const address = element.getAttribute(name)
    if (address !== null && !isAllowedAddress(address, element.tagName === 'IMG'))
      element.removeAttribute(name)
  }
  if (element instanceof HTMLImageElement) element.alt ||= pictureName(element.src)
  // Without an `href`, no kind of click can navigate.
  const href = element.getAttribute('href')
  element.removeAttribute('href')
  if (href === null || element.tagName !== 'A') return
  element.setAttribute('data-href', href)
  element.setAttribute('role', 'link')
  element.setAttribute('tabindex', '0')
}

const purifier = DOMPurify()
purifier.setConfig({
  ALLOWED_TAGS: TAGS,
  ALLOWED_ATTR: ATTRIBUTES,
  ALLOW_DATA_ATTR: false,
  ALLOW_ARIA_ATTR: false,
  RETURN_DOM_FRAGMENT: true,
})
purifier.addHook('afterSanitizeAttributes', tame)

/** Markup that can only be looked at. A link keeps its address in `data-href`. */
export function sanitize(html: string): DocumentFragment | null {
  return purifier.sanitize(html) as unknown as DocumentFragment | null
}
