import { get, repeatableWrite, shown } from '../bindings'
import type { VideoCategory, VideoCenterHome, VideoList, VideoQuery, VideoRecord, VideoRepository } from '../types'

const LISTS = '/api/study/list'

export const videoCenterApi = {
  api_video_center: shown(get<undefined, VideoCenterHome>('/api/study/index', 'otherBase', 'loading')),
  api_popular_videos: shown(get<{ category: 'STUDY' }, { list?: VideoRecord[] | null } | null>('/api/study/home', 'otherBase')),
  /** One path answers two questions: the classifications of a category, and a page of its videos. */
  api_video_classifications: shown(get<{ category: VideoCategory }, VideoRepository[] | null>(LISTS, 'otherBase', 'loading')),
  api_video_center_classification_data: shown(get<VideoQuery, VideoList>(LISTS, 'otherBase', 'loading')),
  api_play_incremental: repeatableWrite<{ id: string }>('/api/study/play', 'otherBase'),
}
