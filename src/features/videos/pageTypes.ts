import type { VideoCategory } from '@/engines/videos/popularVideos'
import type { Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    'pages/videoCenter/index': Page<{ category: VideoCategory }>
    'pages/videoCenter/videoClassification': Page<{ category: VideoCategory; titleText: string }>
  }
}
