// The server stores the day on an invoice in words: 2021年04月05日.

/** A text without dashes is in words already. */
export function dayInWords(text: string): string {
  const [year = '', month, day] = text.split('-')
  return day === undefined ? year : `${year}年${month ?? ''}月${day}日`
}

export const dayOfWords = (words: string) => words.replace(/[年月]/g, '-').replace('日', '')
