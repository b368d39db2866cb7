import { onScopeDispose, ref, watch } from 'vue'
import { debounce, SECOND } from '@/lib'

/** A keyword for the server, which is asked once the typing has paused for a second. */
export function useLateKeyword(search: () => unknown) {
  const typed = ref('')
  /** What the list is about. A next page must not go with a keyword that is still being typed. */
  const keyword = ref('')

  const searchSoon = debounce(() => {
    keyword.value = typed.value
    search()
  }, SECOND)

  watch(typed, () => searchSoon())
  onScopeDispose(searchSoon.cancel)
  return { typed, keyword }
}
