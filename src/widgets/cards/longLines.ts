import { inject, provide, reactive, type InjectionKey } from 'vue'
import { widthInLetters } from '@/lib'

/** The places of the lines that are too long for half a card in some card of the list. */
const LONG_LINES: InjectionKey<Set<number>> = Symbol('long lines')
const HALF_A_CARD = 317

/** How many Chinese letters of a text's size fit into so many rpx. No font is below 14 px, so it is fewer on a narrow phone. */
export const lettersWithin = (rpx: number) => (rpx / 28) * Math.min(innerWidth / 375, 1)

/** How many of them a text is about as long as. */
export const lengthInLetters = (text: string) => widthInLetters(text, 0.55)

/** For the cards below this component. */
export const shareLongLines = () => provide(LONG_LINES, reactive(new Set()))

export function useLongLines() {
  const room = lettersWithin(HALF_A_CARD)
  return {
    longLines: inject(LONG_LINES, () => reactive(new Set<number>()), true),
    isLong: (line: string) => lengthInLetters(line) > room,
  }
}
