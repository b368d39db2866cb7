/** Until version 143, a Chromium never fetches a script again that was lost on the way, until the app is loaded anew. */
const neverRetries = Number(/Chrome\/(\d+)/.exec(navigator.userAgent)?.[1]) < 144

/** What the browser has in its cache. The app starts with the file that holds these lines. */
const kept = new Set([import.meta.url])

async function keep(url: string): Promise<void> {
  if (kept.has(url)) return
  const answer = await fetch(url)
  if (!answer.ok) throw new Error(`${url} is answered with ${answer.status}`)
  // Only what was read to its end stays in the cache.
  await answer.blob()
  kept.add(url)
}

/**
 * Fetches the files of an import as data, which every browser does as often as it is asked to. The import then finds them in the
 * browser's cache. The installed app has them at hand.
 */
export async function fetchScripts(files: readonly string[], importer: string): Promise<void> {
  if (!neverRetries || 'Capacitor' in window) return
  await Promise.all(files.map((file) => keep(new URL(file, importer).href)))
}
