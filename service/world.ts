// Everything the local service knows, as plain data in memory. A restart begins again from the seeds.

/** Each area adds its own part. */
export interface World {
  lastId: number
  /** What time it is. A test can move it together with the phone's clock. */
  now: () => number
}

export function nextId(world: World): string {
  return String(++world.lastId)
}
