import { computed } from 'vue'
import { afterPaint } from '@/lib'
import { commonApi, type GuideName } from '@/server'
import { useLoad } from '../states/useLoad'

/** Whether the server has said that this user has never been through the guide. */
export function useGuide(guide_name: GuideName) {
  // The page is painted first.
  const { data: answer } = useLoad(() => afterPaint().then(() => commonApi.api_getGuideLogs({ guide_name })))
  return computed(() => answer.value?.data.length === 0)
}
