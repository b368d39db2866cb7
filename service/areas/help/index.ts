// Manuals, common problems, and the users' feedback with its replies.
import type { FeedbackRecord, ManualClass, ManualEntry, ProblemType } from '@/server/types'
import { BUCKET_NAME } from '../../bucket/bucket.ts'
import {
  objects,
  oneOf,
  paged,
  Refusal,
  signedInUser,
  text,
  type Answers,
  type Area,
  type Call,
} from '../../call.ts'
import { filesWith } from '../records/savedRecords.ts'
import { usernameOf } from '../accounts/world.ts'
import { FILM } from '../videos/seed.ts'
import { addFeedback, seedHelp } from './seed.ts'

export interface HeldManual extends ManualEntry {
  /** HTML. */
  text: string
}

export interface Feedback extends Omit<FeedbackRecord, 'user'> {
  userId: string
}

declare module '../../world.ts' {
  interface World {
    manualClasses: ManualClass[]
    manuals: HeldManual[]
    problemTypes: ProblemType[]
    /** The newest first. */
    feedbacks: Feedback[]
  }
}

const MANUAL_TYPES = ['1', '2', '4'] as const
const MOST_AT_START = 5

function entryView({ origin }: Call, { text: article, ...entry }: HeldManual): ManualEntry {
  const film = { data_content: [{ url: `${origin}/${BUCKET_NAME}/${FILM}` }] }
  return entry.repository_type === '2' ? { ...entry, ...film } : entry
}

const holds = (entry: HeldManual, keyword: string) => entry.data_name.includes(keyword)

function ownFeedbacks(call: Call): Feedback[] {
  const { id } = signedInUser(call)
  return call.world.feedbacks.filter(({ userId }) => userId === id)
}

function ownFeedback(call: Call): Feedback {
  const feedback = ownFeedbacks(call).find(({ id }) => id === text(call, 'id'))
  if (!feedback) throw new Refusal('该反馈不存在')
  return feedback
}

function feedbackView({ world }: Call, { userId, ...feedback }: Feedback): FeedbackRecord {
  return { ...feedback, user: { username: usernameOf(world, userId) } }
}

const manualAnswers: Answers = {
  'GET /api/help/classify'(call) {
    signedInUser(call)
    const type = oneOf(call, 'repository_type', MANUAL_TYPES)
    const classes = call.world.manualClasses.filter(({ repository_type }) => repository_type === type)
    const page_size = Number(call.fields.page_size)
    const total = classes.length
    return { data: { ...paged(call, classes), page_size, total } }
  },

  // Without a class, it is about the common problems.
  'GET /api/help/index'(call) {
    signedInUser(call)
    const keyword = text(call, 'keyword')
    const { repository_id: wanted } = call.fields
    const entries = call.world.manuals.filter(({ repository_id, repository_type }) =>
      wanted === undefined ? repository_type === '4' : repository_id === wanted,
    )
    return {
      data: paged(
        call,
        entries.filter((entry) => holds(entry, keyword)).map((entry) => entryView(call, entry)),
      ),
    }
  },

  'GET /api/help/search'(call) {
    signedInUser(call)
    const type = oneOf(call, 'repository_type', MANUAL_TYPES)
    const keyword = text(call, 'keyword')
    const ofType = ({ repository_type }: ManualClass | HeldManual) => repository_type === type
    const { manualClasses, manuals } = call.world
    const classify = manualClasses.filter((held) => ofType(held) && held.repository_name.includes(keyword))
    const content = manuals.filter((held) => ofType(held) && holds(held, keyword))
    return { data: { classify, content: content.map((entry) => entryView(call, entry)) } }
  },

  'GET /api/help/detail'(call) {
    signedInUser(call)
    const entry = call.world.manuals.find(({ id }) => id === text(call, 'id'))
    if (!entry) throw new Refusal('该内容不存在')
    return { data: { id: entry.id, data_name: entry.data_name, data_content: entry.text } }
  },

  'GET /api/help/home'(call) {
    signedInUser(call)
    const problems = call.world.manuals.filter(({ repository_type }) => repository_type === '4')
    return { data: problems.slice(0, MOST_AT_START).map(({ id, data_name }) => ({ id, data_name })) }
  },
}

const feedbackAnswers: Answers = {
  'GET /api/dict/problem'(call) {
    signedInUser(call)
    return { data: call.world.problemTypes }
  },

  'GET /api/feed/index': (call) => ({
    data: paged(
      call,
      ownFeedbacks(call).map((feedback) => feedbackView(call, feedback)),
    ),
  }),

  'GET /api/feed/detail': (call) => ({ data: feedbackView(call, ownFeedback(call)) }),

  'POST /api/feed/add'(call) {
    const { world } = call
    const { id: userId } = signedInUser(call)
    const [content, phone] = [text(call, 'content'), text(call, 'phone')]
    const type = oneOf(
      call,
      'type',
      world.problemTypes.map(({ dict_value }) => dict_value),
    )
    const ids = objects(call, 'image').map((picture) => text(picture, 'id'))
    const image = filesWith(world, ids)
    if (!content || content.length > 300) throw new Refusal('反馈内容应为1至300字')
    if (image.length < ids.length || ids.length > 9) throw new Refusal('图片不正确')
    addFeedback(world, { userId, content, type, image, phone })
    return { msg: '提交成功' }
  },
}

export const help = {
  world: () => ({ manualClasses: [], manuals: [], problemTypes: [], feedbacks: [] }),
  seed: seedHelp,
  answers: {
    other: { ...manualAnswers, ...feedbackAnswers },
    api: {
      // What a system message leads to: the reply to a feedback.
      'GET /api/system_msg/info': (call) => ({ data: { content: ownFeedback(call).reply } }),
    },
  },
} satisfies Area
