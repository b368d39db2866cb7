import { get, write } from '../bindings'
import type { Banner, CompanyForm, CompanyRecord, CompanyScale, MessageGroup, UserInfoAnswer } from '../types'

/** The main page and the home tab. */
export const homeApi = {
  api_user_info: get<undefined, UserInfoAnswer>('/api/user/info', 'otherBase', 'loading'),
  api_app_index: get<undefined, MessageGroup[]>('/api/app/index', 'otherBase', 'loading'),
  api_banner: get<undefined, Banner[]>('/api/banner/index', 'otherBase'),
  api_scale_lists: get<undefined, CompanyScale[]>('/api/scale/lists', 'otherBase', 'loading'),
  api_company_add: write<CompanyForm, CompanyRecord>('/api/company/add', 'otherBase', 'loading', 'restoast', 'noErrTip'),
}
