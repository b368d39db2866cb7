import type { VideoCategory } from '@/server'
import type { Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    'pages/videoCenter/index': Page<{ category: VideoCategory }>
    'pages/videoCenter/videoClassification': Page<{ category: VideoCategory; titleText: string }>
    'pages/videoCenter/videoClassificationDetail': Page<{ category: VideoCategory; repository_name: string }>
  }
}
