import { getWithOptions, post } from '../bindings'
import type { LoginForm, SignInRecord } from '../records'

/** Sign-in, registration and SMS codes. */
export const authApi = {
  api_login: post<LoginForm, SignInRecord>('/api/auth/login', 'otherBase', 'loading', 'restoast'),
  api_sms_code: getWithOptions<{ phone: string; type: 1 | '' }, { expires: number }>('/api/sms/code', 'otherBase', 'loading'),
  api_auth_check_reg: post<{ phone: string }>('/api/auth/check_reg', 'otherBase', 'loading'),
  api_auth_register: post('/api/auth/register', 'otherBase', 'loading', 'restoast'),
  api_auth_reset_pass: post('/api/auth/reset_pass', 'otherBase', 'loading', 'restoast'),
  api_auth_bind_register: post('/api/auth/bind_register', 'otherBase', 'loading', 'restoast'),
  api_auth_third_login: post('/api/auth/third_login', 'otherBase', 'restoast'),
}
