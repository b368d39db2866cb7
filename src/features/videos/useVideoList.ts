import { computed, markRaw, ref, shallowRef, type Ref } from 'vue'
import { videoCenterApi, type VideoCategory, type VideoRepository } from '@/server'
import { usePagedList } from '@/widgets'
import { isSameChoice, NO_CHOICE, searchOf, type VideoChoice } from './videoChoice'

/** The videos of a category, as they are searched for. `AllVideo` draws them. */
export function useVideoList(
  category: VideoCategory,
  loaded: Readonly<Ref<readonly VideoRepository[] | undefined>>,
  /** What a reset leads back to. */
  initial = NO_CHOICE,
) {
  const choice = shallowRef(initial)
  const keyword = ref('')

  const repositories = computed(() => loaded.value ?? [])

  const list = usePagedList((page) => {
    const search = searchOf(choice.value, repositories.value, keyword.value)
    const query = { category, list_type: 'all', page, page_size: 10, search } as const
    return videoCenterApi.api_video_center_classification_data(query)
  })

  /** Also loads the list anew for the same text, unless there is no text. */
  function searchFor(text: string): void {
    const isIdle = text === '' && keyword.value === ''
    keyword.value = text
    if (!isIdle) void list.startOver()
  }

  function choose(chosen: VideoChoice): void {
    if (isSameChoice(chosen, choice.value)) return
    choice.value = isSameChoice(chosen, NO_CHOICE) ? initial : chosen
    void list.startOver()
  }

  return markRaw({ list, repositories, choice, searchFor, choose })
}

export type VideoSearchList = ReturnType<typeof useVideoList>
