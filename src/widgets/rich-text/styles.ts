// Nothing that loads an address or leaves the flow of the text.
const STYLES = `color background-color font-size font-style font-weight line-height letter-spacing text-align
  text-decoration-line text-indent vertical-align list-style-type width padding-left`.split(/\s+/)

/** What may be kept of an inline style from outside, by property. */
export function allowedStyles(text: string): Record<string, string> {
  const { style } = document.createElement('div')
  style.cssText = text
  const read = STYLES.map((name) => [name, style.getPropertyValue(name)] as const)
  return Object.fromEntries(read.filter(([, value]) => value))
}
