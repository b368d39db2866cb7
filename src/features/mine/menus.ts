import {
  BookUser,
  ChartColumn,
  Gem,
  Gift,
  GitPullRequestArrow,
  Headset,
  KeyRound,
  Monitor,
  MonitorPlay,
  Network,
  ReceiptText,
  Settings,
  Trash2,
  UserPlus,
} from '@lucide/vue'
import type { Component } from 'vue'
import { push } from '@/shell'

export interface MineMenuRow {
  name: string
  icon: Component
  open: () => void
  /** The element's id, for the guide. */
  id?: string
  isForAdministrators?: true
  /** Shows the row only inside DingTalk, or only outside. */
  only?: 'inDingTalk' | 'outside'
}

const administrators = { isForAdministrators: true } as const
const outside = { only: 'outside' } as const

// prettier-ignore
const myList: MineMenuRow[] = [
  { name: '我的流程', icon: GitPullRequestArrow, open: () => push('pages/mine/process', { type: 'myFlow' }) },
  { name: '回收站', icon: Trash2, open: () => push('pages/mine/process', { type: 'recycle' }) },
  { name: '组织架构', icon: Network, id: 'organizational', ...administrators, open: () => push('pages/mine/framework') },
  { name: '通讯录', icon: BookUser, id: 'addressBook', open: () => push('pages/mine/catalog') },
  { name: '新成员申请', icon: UserPlus, id: 'approval', ...administrators, ...outside, open: () => push('pages/mine/approval') },
  { name: '报表订阅审批', icon: ChartColumn, ...administrators, ...outside, open: () => push('pages/mine/report') },
  { name: '应用权限申请', icon: KeyRound, id: 'Application', ...administrators, open: () => push('pages/mine/application') },
]

// prettier-ignore
const helpList: MineMenuRow[] = [
  { name: '活动中心', icon: Gift, ...outside, open: () => push('pages/mine/activeList/list') },
  { name: '客服与帮助', icon: Headset, open: () => push('pages/mine/serviceAndHelp/serviceAndHelp') },
  { name: '增值服务', icon: Gem, ...administrators, only: 'inDingTalk', open: () => push('pages/mine/valueAddedService/valueAddedService') },
  { name: '视频中心', icon: MonitorPlay, id: 'videoCenter', open: () => push('pages/videoCenter/index', { category: 'HELP' }) },
]

const other: MineMenuRow[] = [
  { name: '管理后台', icon: Monitor, id: 'pcUrl', ...outside, open: () => push('pages/mine/pcUrl') },
  { name: '开票信息管理', icon: ReceiptText, open: () => push('pages/mine/invInfo') },
  { name: '设置', icon: Settings, id: 'setting', open: () => push('pages/mine/setting') },
]

const TIPS = {
  organizational: '在这里构建公司组织架构',
  addressBook: '在这里邀请公司员工加入',
  approval: '在这里新成员申请审核',
  pcUrl: '更多系统配置,请前往管理后台',
}

export function menusFor(isAdministrator: boolean, isDingTalk: boolean): MineMenuRow[][] {
  const place = isDingTalk ? 'inDingTalk' : 'outside'
  const isShown = ({ isForAdministrators, only = place }: MineMenuRow) =>
    (isAdministrator || !isForAdministrators) && only === place
  return [myList, helpList, other].map((menu) => menu.filter(isShown))
}

/** One step for each of the guide's rows that this user has. */
export function guideListOf(menus: MineMenuRow[][]) {
  const ids = menus.flat().map(({ id }) => id)
  return Object.entries(TIPS).flatMap(([id, tips]) => (ids.includes(id) ? { el: `#${id}`, tips } : []))
}
