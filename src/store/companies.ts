// How the current company changes.
import { companyApi, type CompanyRecord } from '@/server'
import { storage } from '@/shell'
import { useMineStore } from './mine'

declare module '@/shell' {
  interface StorageTable {
    /** The current project; both texts are empty when there is none. */
    project_sn: { title: string; sn: string }
  }
}

export function forgetProject(): void {
  storage.set('project_sn', { title: '', sn: '' })
}

/** At once, so that nothing is sent for a company that the user has left, whatever fails next. */
export function forgetLeftCompany(id: string): void {
  const mine = useMineStore()
  if (mine.user_info.company.id !== id) return
  mine.setUserInfo({ user: mine.user_info.user })
  mine.initCartFn()
  forgetProject()
}

/** If the current company is not among the user's, moves to the server's default, else to the first, else to none. */
export async function followCompanyList(companies: readonly CompanyRecord[]): Promise<void> {
  const mine = useMineStore()
  const currentId = mine.user_info.company.id
  if (companies.some(({ id }) => id === currentId)) return
  forgetLeftCompany(currentId)

  const next = companies.find(({ is_default }) => is_default) ?? companies[0]
  if (!next) return
  if (!next.is_default) await companyApi.api_company_switch({ cid: next.id })
  await mine.userInfoAjax()
  mine.initCartFn()
}
