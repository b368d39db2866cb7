import { ask, change, get } from '../bindings'
import type { AddressEntry, CompanyRecord, FileRegistration, GuideLog, IdCard, OrgRole, PasswordForm, StoredFile } from '../types'

/** Calls that many pages share. */
export const commonApi = {
  api_file_save: ask<FileRegistration, StoredFile>('/oss/file/save', 'loading'),
  api_file_del: ask<{ id: string }>('/oss/file/del', 'loading'),
  api_imm_index: get<{ id: string }, { url: string }>('/oss/imm/index', 'loading'),
  api_getGuideLogs: ask<Pick<GuideLog, 'guide_name'>, GuideLog[]>('/api/guide/getRecord', 'otherBase'),
  api_addGuideLogs: ask<GuideLog>('/api/guide/addGuide', 'otherBase'),
  api_editPassword: change<PasswordForm>('/api/user/password', 'otherBase', 'loading'),
  api_logoutAccount: ask<undefined>('/api/token/logout', 'otherBase', 'restoast'),
  api_cancelAccount: change<undefined>('/api/cancell/cancellation', 'otherBase', 'restoast'),
  api_getCompanys: get<undefined, CompanyRecord[]>('/api/user/company', 'otherBase'),
  api_signOutCompany: change<{ cid: string }>('/api/company/quit', 'otherBase', 'restoast'),
  api_orcIdCard: ask<{ image_base64: string }, IdCard>('/api/ocr/idcard', 'loading', 'restoast'),
  getProjectRole: get<{ company_id: string }, OrgRole[]>('/api/projectRole/getRole'),
  postCompanyRole: ask<{ company_id: string }, OrgRole[]>('/api/companyRole/getRole'),
  postMemCompany: ask<{ company_id: string }, AddressEntry[]>('/api/memCompany/getMem'),
}
