import { get, getWithOptions, post } from '../bindings'
import type { UserInfoAnswer } from '../records'

/** The main page and the home tab. */
export const homeApi = {
  api_user_info: getWithOptions<undefined, UserInfoAnswer>('/api/user/info', 'otherBase', 'loading'),
  api_app_index: get('/api/app/index', 'otherBase', 'loading'),
  api_banner: get('/api/banner/index', 'otherBase', 'loading'),
  api_scale_lists: get('/api/scale/lists', 'otherBase', 'loading'),
  api_company_add: post('/api/company/add', 'otherBase', 'loading', 'restoast', 'noErrTip'),
}
