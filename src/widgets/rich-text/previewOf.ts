import { isAllowedAddress } from './sanitize'

/** As many letters as any row has room for. */
const LETTERS = 80
const HIDDEN = 'style, script, title, template, noscript'
const LINE = /<\/?(br|p|div|li|t[dh]|h\d)\b/gi

/** In a document parsed like this, scripts do not run and pictures do not load. */
const parse = (html: string) => new DOMParser().parseFromString(html, 'text/html').body

/** Word processors put up to 200 KB of markup around a page of text, so only as much is read as the preview needs. */
function bareText(html: string): string {
  for (let length = 4096; ; length *= 8) {
    // Or else "合计5.1" and "5.2上班" below it would read as "合计5.15.2上班".
    const body = parse(html.slice(0, length).replace(LINE, ' $&'))
    for (const element of body.querySelectorAll(HIDDEN)) element.remove()
    const text = body.textContent.trim().replace(/ {2,}/g, ' ')
    if (length >= html.length || text.length > LETTERS) return text
  }
}

function coverOf(html: string): string | undefined {
  // Cut behind the last ">": from each "<img" without an end, the search would run through the whole rest.
  const tags = html.slice(0, html.lastIndexOf('>') + 1).matchAll(/<img\b[^>]*>/gi)
  for (const [tag] of tags) {
    const src = parse(tag).querySelector('img')?.getAttribute('src')
    if (src && isAllowedAddress(src, true)) return src
  }
  return undefined
}

/** The first picture and the beginning of the bare text of some markup, for a row that has no room for more. */
export function previewOf(html: string): { cover?: string; text: string } {
  return { cover: coverOf(html), text: bareText(html) }
}
