import { isObject } from './checks.ts'

/** Any value of a server or a field, as one line of text. A record gives its name. */
export function textOf(value: unknown): string {
  if (Array.isArray(value)) return value.map(textOf).join(',')
  if (isObject(value)) return textOf(value.name ?? value.title)
  return typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean'
    ? String(value)
    : ''
}

/** A blank after every four digits. */
export function bankAccountFormatting(text: string): string {
  return text.replace(/\d{4}(?=\d)/g, '$& ')
}

/** The period that a report's text names: "2024.01.01~2024.03.31". */
export function getReportSubTitle(text = ''): string {
  return (text.match(/\d{4}\/\d{2}\/\d{2}/g) ?? []).join('~').replaceAll('/', '.')
}

type Param = string | number | boolean | undefined

function readParam(text: string | undefined): Param {
  if (text === 'true' || text === 'false') return text === 'true'
  return Number.isNaN(Number(text)) ? text : Number(text)
}

/** An address's query, undecoded, with flags and numbers converted. Pages are opened with `readAddress` instead. */
export function getParams(address: string): Record<string, Param> {
  const pieces = /\?(.*)/s.exec(address)?.[1]?.split('&').filter(Boolean) ?? []
  return Object.fromEntries(
    pieces.map((piece) => {
      const [key = '', value] = piece.split('=')
      return [key, readParam(value)]
    }),
  )
}

/** Compares number by number: 1.10.0 is newer than 1.9.0, and 2.0 the same as 2. */
export function isNewerVersion(version: string, than: string): boolean {
  const numbersOf = (text: string) => text.split('.').map((part) => parseInt(part, 10) || 0)
  const [left, right] = [numbersOf(version), numbersOf(than)]
  const differences = [...left, ...right].map((_, index) => (left[index] ?? 0) - (right[index] ?? 0))
  return (differences.find(Boolean) ?? 0) > 0
}

export function isWebAddress(text: string): boolean {
  return /^https?:\/\//i.test(text)
}

/** A phone number or another number, in plain digits: without the blanks or the "+86" that were pasted along with it. */
export function plainNumber(text: string): string {
  return text
    .normalize('NFKC')
    .replace(/[\s\p{Cf}]/gu, '')
    .replace(/^(?:(?:\+|00)?86)?-?(1\d\d)-?(\d{4})-?(\d{4})$/, '$1$2$3')
}

/** "138****0003" */
export function maskPhone(text: string): string {
  return text.replace(/(\d{3})\d{4}(\d{4})/g, '$1****$2')
}

/** What stands for a person without a picture: the last two characters of the name. `slice` alone halves rare ones. */
export const initialsOf = (name: string) => Array.from(name).slice(-2).join('')

/** How wide a text is, in Chinese letters. `narrow` is the width of a Latin letter or digit; bold digits need the most. */
export const widthInLetters = (text: string, narrow = 0.65): number =>
  Array.from(text).reduce((width, letter) => width + (letter > 'ÿ' ? 1 : narrow), 0)
