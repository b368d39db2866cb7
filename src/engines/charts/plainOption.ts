import { isObject, isWebAddress } from '@/lib'
import { sanitize } from '@/widgets'

/** Cleans an option's own texts for a tooltip. The chart library writes them as HTML, unlike names and values. */
function tameTooltip(tooltip: unknown): unknown {
  if (Array.isArray(tooltip)) return tooltip.map(tameTooltip)
  if (isObject(tooltip)) return { ...tooltip, formatter: tameTooltip(tooltip.formatter) }
  if (typeof tooltip !== 'string') return undefined
  const box = document.createElement('div')
  box.append(sanitize(tooltip) ?? '')
  return box.innerHTML
}

/** A copy that can be completed and drawn. Options come from servers, and bring neither scripts nor functions with them. */
export function plainOption<Option extends object>(option: Option): Option {
  return JSON.parse(JSON.stringify(option), (key, value: unknown) => {
    // Servers write a line break as "\\n".
    if ((key === 'text' || key === 'subtext') && typeof value === 'string')
      return value.replaceAll('\\n', '\n')
    if (key === 'link' || key === 'sublink') return isWebAddress(String(value)) ? value : undefined
    return key === 'tooltip' ? tameTooltip(value) : value
  }) as Option
}
