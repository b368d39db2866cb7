import { DAY, getLocalTime, SECOND } from '../src/lib/time.ts'

/** The date so many days from now. */
export const dayIn = (days: number) => getLocalTime((Date.now() + days * DAY) / SECOND)
