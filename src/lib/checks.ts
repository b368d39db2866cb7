/** True for a record; false for a list, null or a date. */
export function isObject(value: unknown): value is Record<string, unknown> {
  return Object.prototype.toString.call(value) === '[object Object]'
}

export function isEmptyObject(value: unknown): boolean {
  return isObject(value) && Object.keys(value).length === 0
}

/** True for what the servers write in place of a missing value, apart from null. */
export function isBlank(value: unknown): boolean {
  return value === '' || value === 0 || value === false || (Array.isArray(value) && value.length === 0)
}

export const isEmpty = (value: unknown) => value == null || isBlank(value)

/** The servers write a flag as 1, "1" or true. */
export function isOn(flag: unknown): boolean {
  return flag === 1 || flag === '1' || flag === true
}

/** A deep copy without the fields that are null, so that default values replace them. A null within a list stays. */
export function withoutNulls<T>(value: T): T {
  if (Array.isArray(value)) return value.map(withoutNulls) as T
  if (!isObject(value)) return value
  // `Object.fromEntries` would take five times as long, which the user notices with thousands of records.
  const present: Record<string, unknown> = {}
  for (const key of Object.keys(value)) if (value[key] !== null) present[key] = withoutNulls(value[key])
  return present as T
}

/** Compares lists of plain values, also nested ones. Records and nulls never count as equal. */
export function isArraysAreEqual(a: unknown, b: unknown): boolean {
  if (!Array.isArray(a) || !Array.isArray(b) || a.length !== b.length) return false
  return a.every((item, index) =>
    typeof item === 'object' ? isArraysAreEqual(item, b[index]) : item === b[index],
  )
}

/** True for a plainly written number such as -12.5; false for +1, .5, 1. and 1e3. */
export function isNumeric(value: unknown): boolean {
  return /^-?\d+(\.\d+)?$/.test(String(value))
}

/** A deep copy without functions and absent values. Unlike `structuredClone`, it takes reactive data. */
export function deepCloneByJSON<T>(value: T): T {
  return value === undefined ? value : (JSON.parse(JSON.stringify(value)) as T)
}

/** The value of a JSON text, or nothing when the text is not JSON. */
export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

export const isSameData = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/** Removes the first wanted entry from the list and returns it. Of several equal entries, the others stay. */
export function takeFirst<Entry>(entries: Entry[], isWanted: (entry: Entry) => boolean): Entry | undefined {
  const at = entries.findIndex(isWanted)
  return at < 0 ? undefined : entries.splice(at, 1)[0]
}
