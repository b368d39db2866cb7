import { onScopeDispose, ref, watch } from 'vue'
import { debounce, plainAmount, plainNumber, SECOND } from '@/lib'
import { withoutMask } from '@/shell'

/** The lists show "￥12,500.00", and messages and contacts have blanks in long numbers. The servers hold plain ones. */
export function plainKeyword(typed: string): string {
  const number = plainNumber(typed)
  return /^\d+$/.test(number) ? number : plainAmount(typed)
}

/**
 * A keyword for the server, which is asked once the typing has paused for `wait` ms. `typed` belongs to the input, `keyword`
 * into the request. `first` is the keyword that the page begins with.
 */
export function useLateKeyword(search: () => unknown, wait = SECOND, first = '') {
  const typed = ref(first)
  /** The keyword of the rows in sight. Their next page needs the same one, not a keyword that is still being typed. */
  const keyword = ref(first)

  function searchNow(): void {
    searchSoon.cancel()
    keyword.value = plainKeyword(typed.value)
    // The word can be corrected or cleared before the answer is there.
    withoutMask(search)
  }

  const searchSoon = debounce(searchNow, wait)

  // Whoever empties the line sees everything again at once.
  watch(typed, (text) => (text ? searchSoon() : searchNow()), { flush: 'sync' })
  onScopeDispose(searchSoon.cancel)
  return { typed, keyword }
}
