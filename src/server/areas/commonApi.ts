import { get, getWithOptions, post, postWithOptions } from '../bindings'

/** Calls that many pages share. */
export const commonApi = {
  api_file_save: postWithOptions('/oss/file/save', 'loading'),
  api_file_del: postWithOptions('/oss/file/del', 'loading'),
  api_imm_index: get('/oss/imm/index', 'loading'),
  api_getGuideLogs: post('/api/guide/getRecord', 'otherBase'),
  api_addGuideLogs: post('/api/guide/addGuide', 'otherBase'),
  api_editPassword: post('/api/user/password', 'otherBase', 'loading'),
  api_logoutAccount: post<undefined>('/api/token/logout', 'otherBase', 'restoast'),
  api_cancelAccount: post('/api/cancell/cancellation', 'otherBase', 'restoast'),
  api_getCompanys: get('/api/user/company', 'otherBase'),
  api_signOutCompany: post('/api/company/quit', 'otherBase', 'restoast'),
  api_orcIdCard: post('/api/ocr/idcard', 'loading', 'restoast'),
  getProjectRole: getWithOptions('/api/projectRole/getRole'),
  postCompanyRole: post('/api/companyRole/getRole'),
  postMemCompany: post('/api/memCompany/getMem'),
}
