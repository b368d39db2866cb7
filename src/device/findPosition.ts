import { delay } from '@/lib'
import { LONGEST_SEARCH } from './browser'
import { device } from './host'
import type { Position } from './types'

async function giveUp(): Promise<never> {
  await delay(LONGEST_SEARCH)
  throw new Error('No position')
}

const whenShown = () =>
  new Promise((resolve) => document.addEventListener('visibilitychange', resolve, { once: true }))

/** Where the phone is. Rejects after half a minute, since some phones never answer. */
export async function findPosition(): Promise<Position> {
  try {
    return await Promise.race([device.getPosition(), giveUp()])
  } catch (error) {
    if (!document.hidden) throw error
    // Some phones end a search when the app is hidden.
    await whenShown()
    return findPosition()
  }
}
