import { afterPaint } from '@/lib'

let lastTurn: Promise<unknown> = Promise.resolve()

const loadLibrary = () => import('./library')

/** Fetches the chart library, so that the first chart finds it. */
export const preloadCharts = loadLibrary

/**
 * Gives the chart library to one chart a frame: a report of thirty, drawn at once, would stand still for seconds.
 * Whoever is no longer wanted when its turn comes gets nothing, and holds up nobody.
 */
export function takeTurn(isWanted: () => boolean) {
  const library = loadLibrary()
  const turn = lastTurn.then(async () => {
    await library
    if (!isWanted()) return undefined
    await afterPaint()
    return library
  })
  lastTurn = turn.catch(() => undefined)
  return turn
}
