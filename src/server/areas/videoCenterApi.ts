import { get, mark } from '../bindings'
import type { VideoRecord } from '../types'

/** Teaching videos. */
export const videoCenterApi = {
  api_video_center: get('/api/study/index', 'otherBase', 'loading'),
  api_popular_videos: get<{ category: 'STUDY' }, { list?: VideoRecord[] | null }>('/api/study/home', 'otherBase'),
  api_video_center_classification_data: get('/api/study/list', 'otherBase', 'loading'),
  api_play_incremental: mark('/api/study/play', 'otherBase'),
}
