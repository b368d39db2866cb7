const ALPHABET = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz'

// Not `crypto.randomUUID`: a page served over plain http does not have it.
function draw(characters: string, count = 1): string {
  const numbers = crypto.getRandomValues(new Uint32Array(count))
  return Array.from(numbers, (number) => characters.charAt(number % characters.length)).join('')
}

/** A random id from the first `radix` letters and digits (0: all 62). Length 0 gives the form with dashes. */
export function uuid(length = 36, radix = 16): string {
  if (length > 0) return draw(ALPHABET.slice(0, radix || undefined), length)
  return `${uuid(8)}-${uuid(4)}-4${uuid(3)}-${draw('89AB')}${uuid(3)}-${uuid(12)}`
}
