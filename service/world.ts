// Everything the local service knows, as plain data in memory. A restart begins again from the seeds.
import { clockText, DAY, dateText } from '../src/lib/time.ts'

/** Each area adds its own part. */
export interface World {
  lastId: number
  /** What time it is for the whole service. A test can move it together with the phone's clock. */
  now: () => number
}

export function nextId(world: World): string {
  return String(++world.lastId)
}

/** YYYY-MM-DD hh:mm:ss. */
export const dateTimeText = (time: number) => `${dateText(time)} ${clockText(time, true)}`

/** The date so many days from now. */
export const dayIn = (world: World, days: number) => dateText(world.now() + days * DAY)
