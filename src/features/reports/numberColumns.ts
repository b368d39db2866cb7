const NUMBER = /^[-+]?￥?[-+]?\d[\d,]*(\.\d+)?\D{0,2}$/

/** Whether a column holds numbers, with or without a short unit. Such a column is aligned to the right. */
export function areNumbers(cells: readonly string[]): boolean {
  const filled = cells.filter((text) => text !== '' && text !== '-')
  return filled.length > 0 && filled.every((text) => NUMBER.test(text))
}
