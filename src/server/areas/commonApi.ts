import { get, getWithOptions, post, postWithOptions } from '../bindings'
import type { CompanyRecord, FileRegistration, GuideLog, PasswordForm, StoredFile } from '../types'

/** Calls that many pages share. */
export const commonApi = {
  api_file_save: postWithOptions<FileRegistration, StoredFile>('/oss/file/save', 'loading'),
  api_file_del: postWithOptions<{ id: string }>('/oss/file/del', 'loading'),
  api_imm_index: get<{ id: string }, { url: string }>('/oss/imm/index', 'loading'),
  api_getGuideLogs: post<Pick<GuideLog, 'guide_name'>, GuideLog[]>('/api/guide/getRecord', 'otherBase'),
  api_addGuideLogs: post<GuideLog>('/api/guide/addGuide', 'otherBase'),
  api_editPassword: post<PasswordForm>('/api/user/password', 'otherBase', 'loading'),
  api_logoutAccount: post<undefined>('/api/token/logout', 'otherBase', 'restoast'),
  api_cancelAccount: post<undefined>('/api/cancell/cancellation', 'otherBase', 'restoast'),
  api_getCompanys: get<undefined, CompanyRecord[]>('/api/user/company', 'otherBase'),
  api_signOutCompany: post<{ cid: string }>('/api/company/quit', 'otherBase', 'restoast'),
  api_orcIdCard: post('/api/ocr/idcard', 'loading', 'restoast'),
  getProjectRole: getWithOptions('/api/projectRole/getRole'),
  postCompanyRole: post('/api/companyRole/getRole'),
  postMemCompany: post('/api/memCompany/getMem'),
}
