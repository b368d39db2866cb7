// Reads all addresses that come from outside the app: links, messages, push. Inside the app, nothing is encoded.
import { isObject, parseJson } from '@/lib'

export interface Address {
  path: string
  query: Record<string, unknown>
  /** What the parts of the page kept, by name, when a reload closed the page. */
  kept?: Record<string, unknown>
}

const JSON_KEYS = ['data', 'pageData', 'customData']

/** A "%" that does not begin an encoded character stays as it is, such as the one in "100%". */
export function decode(text: string): string {
  return text.replace(/(%[\da-f]{2})+/gi, (run) => {
    try {
      return decodeURIComponent(run)
    } catch {
      return run
    }
  })
}

/** Parses the text as it is first, since decoding plain JSON would change a "%41" in it. */
function readJson(text: string): object | undefined {
  const once = decode(text)
  return [text, once, decode(once)].map(parseJson).find((value) => isObject(value) || Array.isArray(value))
}

function readQuery(text: string): Address['query'] {
  const pieces = text.split('&')
  const query = new Map<string, unknown>()
  while (pieces.length > 0) {
    const [, key = '', value = ''] = /^([^=]*)=?(.*)$/s.exec(pieces.shift() ?? '') ?? []
    if (key) query.set(decode(key), decode(value))
    if (!JSON_KEYS.includes(key)) continue
    // Raw JSON may itself contain "&". So further pieces are joined until the text can be parsed.
    for (let more = 0; more <= pieces.length; more++) {
      const json = readJson([value, ...pieces.slice(0, more)].join('&'))
      if (!json) continue
      query.set(key, json)
      pieces.splice(0, more)
      break
    }
  }
  return Object.fromEntries(query)
}

/** Path and query of an address. The fields of `data` join the query and win over single parameters. */
export function readAddress(address: string): Address {
  const [, path = '', search = ''] = /^#?\/?([^?]*)\??(.*)$/s.exec(address.trim()) ?? []
  const query = readQuery(search)
  const { data, ...rest } = query
  return { path, query: isObject(data) ? { ...rest, ...data } : query }
}
