export { default as KwHomeVideoEntrance } from './KwHomeVideoEntrance.vue'
export { openVideoCategory, usePopularVideos } from './popularVideos'
export { default as VideoItem } from './VideoItem.vue'
export { default as VideoSuite } from './VideoSuite.vue'
