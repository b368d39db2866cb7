/** What has come or is on its way. The app starts with the file that holds these lines. */
const fetched = new Map([[import.meta.url, Promise.resolve()]])

async function fetchFile(url: string): Promise<void> {
  const answer = await fetch(url)
  if (!answer.ok) throw new Error(`${url} is answered with ${answer.status}`)
  // Only what was read to its end stays in the cache.
  await answer.arrayBuffer()
}

function fetchOnce(url: string): Promise<void> {
  const known = fetched.get(url)
  if (known) return known
  const file = fetchFile(url)
  fetched.set(url, file)
  file.catch(() => fetched.delete(url))
  return file
}

/**
 * Fetches the files of an import as data, so that the browser then takes the scripts out of its cache. A script that has been lost
 * on the way is never fetched again by most phones' Chromium, until the app is loaded anew. Data are.
 */
export async function fetchScripts(files: readonly string[], importer: string): Promise<void> {
  // The installed app has them at hand.
  if ('Capacitor' in window) return
  const urls = files.map((file) => new URL(file, importer).href)
  await Promise.all(urls.filter((url) => url.endsWith('.js')).map(fetchOnce))
}
