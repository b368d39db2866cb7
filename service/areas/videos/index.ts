// The teaching videos.
import type { VideoCenterHome, VideoList, VideoRecord, VideoRepository, VideoSearch } from '@/server/types'
import { BUCKET_NAME } from '../../bucket/bucket.ts'
import { object, oneOf, paged, Refusal, signedInUser, text, type Area, type Call } from '../../call.ts'
import { FILM, REPOSITORIES, seedVideos, type Video } from './seed.ts'

declare module '../../world.ts' {
  interface World {
    videos: Video[]
  }
}

const MOST_ON_HOME = 4
const CATEGORIES = ['HELP', 'STUDY'] as const

function shown({ origin }: Call, { category, repository, publishedAt, ...video }: Video): VideoRecord {
  return { ...video, data_content: [{ url: `${origin}/${BUCKET_NAME}/${FILM}` }] }
}

const byPlays = (a: Video, b: Video) => b.play_num - a.play_num

function meets(video: Video, { repository_name, data_label, data_name }: VideoSearch): boolean {
  if (repository_name && !repository_name.field_value.includes(video.repository)) return false
  if (data_label && !video.data_label.some((label) => data_label.field_value.includes(label))) return false
  return !data_name || (video.data_name ?? '').includes(data_name.field_value)
}

function searchVideos(call: Call, videos: Video[]): VideoList {
  const search: VideoSearch = call.fields.search === undefined ? {} : object(call, 'search').fields
  const [key, order] = search.publish_time
    ? (['publishedAt', search.publish_time.field_value] as const)
    : (['play_num', search.play_num?.field_value] as const)
  const found = videos.filter((video) => meets(video, search))
  const sorted = order ? found.sort((a, b) => (order === 'asc' ? a[key] - b[key] : b[key] - a[key])) : found
  return paged(
    call,
    sorted.map((video) => shown(call, video)),
  )
}

export const videos = {
  world: () => ({ videos: [] }),
  seed: seedVideos,
  answers: {
    other: {
      'GET /api/study/index'(call) {
        signedInUser(call)
        const hot = [...call.world.videos].sort(byPlays).slice(0, MOST_ON_HOME)
        const config = {
          HELP: { title: '教学视频', desc: '快速入门·流程审批·考勤打卡' },
          STUDY: { title: '咨询视频', desc: '成本管理·劳务管理·质量安全' },
        }
        return { data: { hot: hot.map((video) => shown(call, video)), config } satisfies VideoCenterHome }
      },

      'GET /api/study/home'(call) {
        signedInUser(call)
        const category = oneOf(call, 'category', ['STUDY'])
        const ofCategory = call.world.videos.filter((video) => video.category === category)
        return { data: { list: ofCategory.slice(0, MOST_ON_HOME).map((video) => shown(call, video)) } }
      },

      // With a page it lists videos, and without one the classifications.
      'GET /api/study/list'(call) {
        signedInUser(call)
        const category = oneOf(call, 'category', CATEGORIES)
        const ofCategory = call.world.videos.filter((video) => video.category === category)
        if (call.fields.list_type !== undefined) return { data: searchVideos(call, ofCategory) }
        const repositories = REPOSITORIES.filter((repository) => repository.category === category)
        const data = repositories.map(({ name, labels }, index): VideoRepository => {
          const detail = ofCategory.filter(({ repository }) => repository === name)
          return {
            id: String(index + 1),
            repository_name: name,
            label: labels,
            detail: detail.map((video) => shown(call, video)),
          }
        })
        return { data }
      },

      'POST /api/study/play'(call) {
        signedInUser(call)
        const video = call.world.videos.find(({ id }) => id === text(call, 'id'))
        if (!video) throw new Refusal('视频不存在')
        video.play_num++
        return {}
      },
    },
  },
} satisfies Area
