// Markup on its way into the editor and out of it. A picture stands for what the editor cannot show, and carries its markup.
import DOMPurify from 'dompurify'
import { decode } from '@/shell'

const EMBEDDED = 'video, audio, iframe, hr'

const PICTURES: Partial<Record<string, { src: string; alt: string }>> = {
  HR: { src: 'static/img/divider.svg', alt: '分割线' },
  IFRAME: { src: 'static/img/embedded.svg', alt: '网页' },
}
const VIDEO = { src: 'static/img/embedded.svg', alt: '视频' }

const purifier = DOMPurify()
purifier.setConfig({
  USE_PROFILES: { html: true },
  // Styles and classes stay, because the editor's box confines them. Embedded elements never reach the page.
  ADD_TAGS: ['iframe'],
  ADD_ATTR: ['target', 'allowfullscreen'],
  FORBID_TAGS: ['style', 'form', 'input', 'button', 'select', 'textarea', 'template', 'dialog'],
  RETURN_DOM_FRAGMENT: true,
})

const sanitize = (html: string) => purifier.sanitize(html) as unknown as DocumentFragment | null

function placeholderFor(element: Element): HTMLImageElement {
  const picture = Object.assign(new Image(), PICTURES[element.tagName] ?? VIDEO)
  // An attribute outlives undo, cut and paste. The markup is encoded, as the sanitiser takes closing tags for an attack.
  picture.dataset.embedded = encodeURIComponent(element.outerHTML)
  return picture
}

/** Markup to be edited: links, tables, classes and styles stay, and nothing in it runs. */
export function toEditable(html: string): DocumentFragment {
  const content = sanitize(html) ?? document.createDocumentFragment()
  for (const element of content.querySelectorAll(EMBEDDED)) element.replaceWith(placeholderFor(element))
  return document.importNode(content, true)
}

/** Sanitised again, because the picture may have been pasted from anywhere. */
const embeddedIn = (picture: HTMLElement) =>
  sanitize(decode(picture.dataset.embedded ?? ''))?.querySelector(EMBEDDED)

/** A paragraph cannot hold a divider. */
function putBack(picture: HTMLElement, element: Element): void {
  const paragraph = element.matches('hr') && picture.closest('p')
  if (!paragraph) return picture.replaceWith(element)
  paragraph.after(element)
  picture.remove()
  if (!paragraph.textContent && !paragraph.querySelector('img')) paragraph.remove()
}

/** The markup as others get it. Empty when there is nothing to see in it. */
export function fromEditable(html: string): string {
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  for (const picture of body.querySelectorAll<HTMLElement>('[data-embedded]')) {
    const element = embeddedIn(picture)
    if (element?.matches('video, audio')) element.setAttribute('controls', '')
    if (element) putBack(picture, element)
    else picture.remove()
  }
  const isBlank = !body.textContent.trim() && !body.querySelector(`img, table, ${EMBEDDED}`)
  return isBlank ? '' : body.innerHTML
}
