import { inject, provide, reactive, type InjectionKey } from 'vue'
import { widthInLetters } from '@/lib'

/** The indexes of the lines that are too long for half a card in at least one card of the list. */
const LONG_LINES: InjectionKey<Set<number>> = Symbol('long lines')
const HALF_A_CARD = 317

/** How many Chinese letters fit into so many rpx. A narrow phone has room for fewer, as no font shrinks below 14 px. */
export const lettersWithin = (rpx: number) => (rpx / 28) * Math.min(innerWidth / 375, 1)

/** The length of a text, in about as many Chinese letters. */
export const lengthInLetters = (text: string) => widthInLetters(text, 0.55)

/** Makes the cards inside this component share their long lines. */
export const shareLongLines = () => provide(LONG_LINES, reactive(new Set()))

export function useLongLines() {
  const room = lettersWithin(HALF_A_CARD)
  return {
    longLines: inject(LONG_LINES, () => reactive(new Set<number>()), true),
    isLong: (line: string) => lengthInLetters(line) > room,
  }
}
