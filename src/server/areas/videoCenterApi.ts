import { ask, get } from '../bindings'
import type { VideoCategory, VideoCenterHome, VideoList, VideoQuery, VideoRecord, VideoRepository } from '../types'

const LISTS = '/api/study/list'

export const videoCenterApi = {
  api_video_center: get<undefined, VideoCenterHome>('/api/study/index', 'otherBase', 'loading'),
  api_popular_videos: get<{ category: 'STUDY' }, { list?: VideoRecord[] } | null>('/api/study/home', 'otherBase'),
  /** One path answers two questions: the classifications of a category, and a page of its videos. */
  api_video_classifications: get<{ category: VideoCategory }, VideoRepository[]>(LISTS, 'otherBase', 'loading'),
  api_video_center_classification_data: get<VideoQuery, VideoList>(LISTS, 'otherBase', 'loading'),
  api_play_incremental: ask<{ id: string }>('/api/study/play', 'otherBase'),
}
