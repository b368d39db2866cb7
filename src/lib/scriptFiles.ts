import { MINUTE } from './time'
import { debounce } from './timers'

/** What has come or is on its way. The app starts with the file that holds these lines. */
const fetched = new Map([[import.meta.url, Promise.resolve()]])

/** A phone that changes its network may leave connections on which nothing comes any more. */
const LONGEST_STALL = MINUTE / 2

let stall = new AbortController()

/** Some servers have browsers ask for each file anew. Each script would then be asked for twice. */
let isKept = true

/** After an earlier start, the browser has everything in its cache. To read it from there as data first would only take time. */
let isAtHand = true

/** Gives up whatever is on its way once nothing of all that has come for so long. On a slow line, most files only wait their turn. */
const watchForStall = debounce(() => {
  stall.abort()
  stall = new AbortController()
}, LONGEST_STALL)

async function fetchFile(url: string): Promise<void> {
  watchForStall()
  const answer = await fetch(url, { signal: stall.signal })
  if (!answer.ok) throw new Error(`${url} is answered with ${answer.status}`)
  const rule = answer.headers.get('Cache-Control')
  isKept = rule ? !/no-store|no-cache|max-age=0/.test(rule) : answer.headers.has('Last-Modified')
  // Only what was read to its end stays in the cache.
  const reader = answer.body?.getReader()
  while (reader && !(await reader.read()).done) watchForStall()
}

/**
 * Whether the browser can take the file out of its cache without asking the server. Without a `max-age`, it asks again after
 * some hours, and the script could be lost. Without a date, it asks each time, whatever is done here.
 */
const isInCache = (url: string) =>
  fetch(url, { cache: 'only-if-cached', mode: 'same-origin' }).then(
    ({ ok, headers }) =>
      ok && (/max-age=[1-9]/.test(headers.get('Cache-Control') ?? '') || !headers.has('Last-Modified')),
    () => false,
  )

function fetchOnce(url: string): Promise<void> {
  const known = fetched.get(url)
  if (known) return known
  const file = fetchFile(url)
  fetched.set(url, file)
  file.catch(() => fetched.delete(url))
  return file
}

/**
 * Fetches the files of an import as data, so that the browser then takes them out of its cache. A script that has been lost
 * on the way is never fetched again by most phones' Chromium, until the app is loaded anew. Data are.
 */
export async function fetchScripts(files: readonly string[], importer: string): Promise<void> {
  // The installed app has them at hand. And a start must be quick: if it loses a file, the app can be loaded anew at no loss.
  if (!isKept || 'Capacitor' in window || document.getElementById('splash')) return
  const urls = files.map((file) => new URL(file, importer).href)
  const [own] = urls
  if (own && isAtHand) isAtHand = await isInCache(own)
  if (!isAtHand) await Promise.all(urls.map(fetchOnce))
}
