import { computed } from 'vue'
import { afterPaint } from '@/lib'
import { videoCenterApi, type VideoCategory } from '@/server'
import { push } from '@/shell'
import { useLoad } from '@/widgets'

const TITLES: Record<VideoCategory, string> = { HELP: '教学视频', STUDY: '咨询视频' }

export function openVideoCategory(category: VideoCategory): void {
  push('pages/videoCenter/videoClassification', { category, titleText: TITLES[category] })
}

/** The consulting videos of a home page: none until they have come, and none after a failure. */
export function usePopularVideos() {
  // The messages of the home page are painted first.
  const { data } = useLoad(() =>
    afterPaint().then(() => videoCenterApi.api_popular_videos({ category: 'STUDY' })),
  )
  return computed(() => data.value?.data?.list ?? [])
}
