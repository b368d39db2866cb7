/** How wide a text is, in letters as wide as they are high. */
export const widthInLetters = (text: string): number =>
  Array.from(text).reduce((width, letter) => width + (letter > 'ÿ' ? 1 : 0.65), 0)
