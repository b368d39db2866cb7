import { debounce } from '@/lib'

const OPEN_DELAY = 100

/** All tiles of a page share this timer: of two quick taps, only the last opens an application. */
export const openSoon = debounce((open: () => void) => open(), OPEN_DELAY)
