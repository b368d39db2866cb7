// The templates of a list's cards: words apart by blanks, of which those with "#" name a key of the record.
const isPlaceholder = (word: string) => word.includes('#')
const keyIn = (word: string) => word.replaceAll('#', '')

export function fillTitle(template: string | undefined, valueOf: (key: string) => string): string {
  const apart = (template ?? '').replace(/#[^# ]+#/g, ' $& ')
  const words = apart.split(' ').map((word) => (isPlaceholder(word) ? valueOf(keyIn(word)) : word))
  return words.filter((word) => word.trim() !== '').join(' ')
}

/** The key of each line, with the word that stands at its place among the labels. */
export function linesOf(keys?: string, labels?: string): { key: string; label: string }[] {
  const [keyWords = [], labelWords = []] = [keys, labels].map((text) =>
    text?.split(' ').filter(isPlaceholder),
  )
  return keyWords.map((word, index) => ({ key: keyIn(word), label: labelWords[index] ?? '' }))
}
