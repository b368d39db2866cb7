import type { ApplicationGroup } from '@/server/types'
import { nextId, type World } from '../../world.ts'
import { contract } from './forms/contract.ts'
import { expenseClaim } from './forms/expense.ts'
import { inspection } from './forms/inspection.ts'
import { purchaseRequest } from './forms/purchase.ts'
import { leave, machineShift, payment, sealUse } from './forms/shortForms.ts'
import { siteLog } from './forms/siteLog.ts'
import { invoiceForm } from '../invoices/invoices.ts'
import type { Application } from './world.ts'

export const GROUPS: ApplicationGroup[] = ['物资设备', '资金合同', '现场管理', '行政人事'].map(
  (dict_label, index) => ({
    dict_label,
    dict_value: String(index + 1),
  }),
)

/** The groups that an application may stand in. */
export const [SUPPLIES, MONEY, SITE, OFFICE] = ['1', '2', '3', '4'] as const
const [BLUE, ORANGE, GREEN, VIOLET, TEAL, RED, SLATE] = [
  '#1466eb',
  '#f08200',
  '#12a15b',
  '#7b61ff',
  '#13a8b5',
  '#e5484d',
  '#5b6b86',
]
const COMMON_COUNT = 7

/** For an application with pages of its own. */
export const builtIn = (page: string) => ({ custom_status: 1, custom_url: `/pages/custom/${page}` }) as const

// prettier-ignore
const APPLICATIONS: [name: string, group: string, icon: string, color: string, describe: string, Partial<Application>][] = [
  ['采购申请', SUPPLIES, 'material', BLUE, '材料采购的申请与审批', { form: purchaseRequest }],
  ['费用报销', MONEY, 'fund', ORANGE, '差旅、招待等费用的报销', { form: expenseClaim, list_type: 'list_img' }],
  ['考勤打卡', OFFICE, 'attendance', GREEN, '上下班打卡与出勤统计', builtIn('checkingIn')],
  ['材料发票', MONEY, 'invoice', VIOLET, '登记材料的进项发票', { ...builtIn('materialinvoice'), form: invoiceForm('cl') }],
  ['质量&安全', SITE, 'labor', TEAL, '巡检发现的问题及其整改', { form: inspection, list_type: 'list_img' }],
  ['合同登记', MONEY, 'contract', RED, '合同及其文件的归档', { form: contract, list_type: 'list_down', isRestricted: true }],
  ['施工日志', SITE, 'project', SLATE, '每天的天气、人员与进度', { form: siteLog, list_type: 'list_shop' }],
  ['付款申请', MONEY, 'fund', GREEN, '向供应商与分包付款', { form: payment }],
  ['机械台班', SUPPLIES, 'machine', ORANGE, '租用机械的台班签认', { form: machineShift }],
  ['用印申请', OFFICE, 'seal', RED, '公章与合同章的使用', { form: sealUse }],
  ['请假申请', OFFICE, 'form', TEAL, '事假、病假与调休', { form: leave }],
  ['通知公告', OFFICE, 'notice', BLUE, '发布公司的通知', builtIn('announcement')],
]

type NewApplication = Pick<Application, 'app_name' | 'app_group' | 'icon_url' | 'icon_color' | 'describe'> &
  Partial<Application>

/** Gives every company an application. Its `app_id` is its place, by which others link to it. */
export function addApplication(world: World, application: NewApplication): void {
  const app_id = String(new Set(world.applications.map((held) => held.app_id)).size + 1)
  const app_detail = `<p>本应用用于<b>${application.describe ?? ''}</b>。</p><p>请如实填写，带 * 的为必填项。</p>`
  for (const { id: companyId } of world.companies) {
    const own = { companyId, ca_id: nextId(world), app_id }
    world.applications.push({ list_type: 'list_text', app_detail, ...structuredClone(application), ...own })
  }
}

/** Every member has the first ones as common applications. */
export function seedApplications(world: World): void {
  for (const [app_name, app_group, icon, icon_color, describe, own] of APPLICATIONS)
    addApplication(world, { app_name, app_group, icon_url: `icon-${icon}`, icon_color, describe, ...own })

  for (const { userId, companyId } of world.memberships) {
    const own = world.applications.filter((held) => held.companyId === companyId)
    for (const { ca_id } of own.slice(0, COMMON_COUNT))
      world.commonApplications.push({ id: nextId(world), userId, companyId, ca_id })
  }
}
