import { afterPaint } from '@/lib'

let lastTurn: Promise<unknown> = Promise.resolve()

export const fetchCharts = () => import('./library')

/**
 * Gives the chart library to one chart per frame. If a report drew thirty charts at once, it would freeze for seconds. A
 * chart that is no longer wanted when its turn comes gets nothing, and the next chart need not wait for it.
 */
export function takeTurn(isWanted: () => boolean) {
  const library = fetchCharts()
  const turn = lastTurn.then(async () => {
    await library
    if (!isWanted()) return undefined
    await afterPaint()
    return library
  })
  lastTurn = turn.catch(() => undefined)
  return turn
}
