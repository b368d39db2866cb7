// Some forty videos, all with the same film of 80 seconds. Their durations are written in every way there is.
import { readFileSync } from 'node:fs'
import type { VideoCategory, VideoRecord } from '@/server/types'
import { DAY } from '../../../src/lib/time.ts'
import { nextId, type World } from '../../world.ts'
import { sitePicture } from '../home/seed.ts'

export const FILM = 'flow/videos/film.webm'

export interface Video extends Omit<VideoRecord, 'data_content'> {
  category: VideoCategory
  repository: string
  data_label: string[]
  play_num: number
  /** In ms. */
  publishedAt: number
}

interface Repository {
  category: VideoCategory
  name: string
  labels: string[]
  titles: string
}

export const REPOSITORIES: Repository[] = [
  {
    category: 'HELP',
    name: '快速入门',
    labels: ['普通员工', '管理员'],
    titles: '三分钟认识首页 创建与加入企业 邀请同事的三种方式 在电脑上使用管理后台 消息与待办怎样处理',
  },
  {
    category: 'HELP',
    name: '流程审批',
    labels: ['普通员工', '管理员', '领导层'],
    titles: '发起一张采购申请 加签送阅与移办 驳回之后怎样重新提交 为加急的单子开路 查看我的流程',
  },
  {
    category: 'HELP',
    name: '考勤打卡',
    labels: ['项目工人', '普通员工'],
    titles: '上下班打卡 忘记打卡怎样补 外勤打卡与拍照 看懂月度统计 班组考勤由工长代录',
  },
  {
    category: 'HELP',
    name: '票据与合同',
    labels: [],
    titles: '拍照识别发票 发票池的分拣 合同登记与归档 保证金登记要点 保函的申请与退还',
  },
  {
    category: 'STUDY',
    name: '成本管理',
    labels: ['管理员', '领导层'],
    titles: '项目成本怎样管到每一天 目标成本的编制 材料消耗的三算对比 机械台班的签认 现金流预测入门',
  },
  {
    category: 'STUDY',
    name: '劳务管理',
    labels: ['管理员', '项目工人'],
    titles: '劳务实名制落地要点 农民工工资专户 班组进退场手续 工伤处理流程 劳务分包合同风险',
  },
  {
    category: 'STUDY',
    name: '质量安全',
    labels: ['项目工人', '普通员工', '领导层'],
    titles: '材料进场验收五步法 高处作业防坠落 临时用电检查 深基坑监测 冬期混凝土养护',
  },
  {
    category: 'STUDY',
    name: '财税知识',
    labels: [],
    titles: '工程发票常见问题 增值税预缴 甲供材的账务处理 竣工结算的税务要点 资金往来合规',
  },
]

const DURATIONS = ['1:20', '80', '', '0:40', '1:02:03', '1:00', '约两分钟']

export function seedVideos(world: World): void {
  const content = readFileSync(new URL('film.webm', import.meta.url))
  world.bucket.objects.set(FILM, { content, type: 'video/webm' })
  const titled = REPOSITORIES.flatMap(({ titles, ...repository }) =>
    titles.split(' ').map((title) => ({ title, ...repository })),
  )
  world.videos = titled.map(({ title, category, name, labels }, index) => ({
    id: nextId(world),
    category,
    repository: name,
    data_name: title,
    cover_image: [{ url: sitePicture((index * 47) % 360) }],
    duration: DURATIONS[index % DURATIONS.length],
    play_num: (index * 389) % 1500,
    data_label: labels.filter((_, place) => (index + place) % 3 > 0),
    size: `${((index * 7) % 40) + 6}.${index % 10}MB`,
    new: index % 6 === 0 ? 1 : 0,
    publishedAt: world.now() - ((index * 11) % 90) * DAY,
  }))
}
