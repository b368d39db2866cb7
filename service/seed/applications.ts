import { nextId, type Application, type World } from '../world.ts'
import { contract } from './forms/contract.ts'
import { expenseClaim } from './forms/expense.ts'
import { inspection } from './forms/inspection.ts'
import { purchaseRequest } from './forms/purchase.ts'
import { siteLog } from './forms/siteLog.ts'

const builtIn = (custom_url: string) => ({ custom_status: 1, custom_url }) as const

const APPLICATIONS: Omit<Application, 'ca_id' | 'app_id' | 'companyId'>[] = [
  { app_name: '采购申请', icon_url: 'icon-material', icon_color: '#2878ff', form: purchaseRequest },
  {
    app_name: '费用报销',
    icon_url: 'icon-fund',
    icon_color: '#f08200',
    form: expenseClaim,
    list_type: 'list_img',
  },
  {
    app_name: '考勤打卡',
    icon_url: 'icon-attendance',
    icon_color: '#12a15b',
    ...builtIn('/pages/custom/checkingIn'),
  },
  {
    app_name: '材料发票',
    icon_url: 'icon-invoice',
    icon_color: '#7b61ff',
    ...builtIn('/pages/custom/materialinvoice'),
  },
  {
    app_name: '质量&安全#1',
    icon_url: 'icon-labor',
    icon_color: '#13a8b5',
    form: inspection,
    list_type: 'list_img',
  },
  {
    app_name: '合同登记',
    icon_url: 'icon-contract',
    icon_color: '#e5484d',
    isRestricted: true,
    form: contract,
    list_type: 'list_down',
  },
  {
    app_name: '施工日志',
    icon_url: 'icon-project',
    icon_color: '#5b6b86',
    form: siteLog,
    list_type: 'list_shop',
  },
]

/** Every company has them all, and every member has them all as common ones. */
export function seedApplications(world: World): void {
  for (const { id: companyId } of world.companies) {
    APPLICATIONS.forEach((application, index) => {
      const [ca_id, app_id] = [nextId(world), String(index + 1)]
      const app_detail = `<p>${application.app_name}：请如实填写。</p>`
      world.applications.push({
        list_type: 'list_text',
        ...structuredClone(application),
        companyId,
        ca_id,
        app_id,
        app_detail,
      })
      for (const { userId } of world.memberships.filter((held) => held.companyId === companyId)) {
        world.commonApplications.push({ id: nextId(world), userId, companyId, ca_id })
      }
    })
  }
}
