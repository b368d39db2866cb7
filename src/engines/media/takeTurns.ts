import pLimit from 'p-limit'

/** Two files go up at a time. Side by side, more of them would share a slow line, until each runs into its time-out. */
export const takeTurns = () => pLimit(2)
