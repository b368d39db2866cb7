import { ask, change, get } from '../bindings'
import type { LoginForm, OauthLoginPayload, RegisterForm, SignInRecord, UnboundAccount } from '../types'

/** Sign-in, registration and SMS codes. */
export const authApi = {
  api_login: ask<LoginForm, SignInRecord>('/api/auth/login', 'otherBase', 'loading', 'restoast'),
  api_sms_code: get<{ phone: string; type: 1 | '' }, { expires: number }>('/api/sms/code', 'otherBase', 'loading'),
  api_auth_check_reg: ask<{ phone: string }>('/api/auth/check_reg', 'otherBase', 'loading'),
  api_auth_register: change<RegisterForm, SignInRecord>('/api/auth/register', 'otherBase', 'loading', 'restoast'),
  api_auth_reset_pass: change<RegisterForm>('/api/auth/reset_pass', 'otherBase', 'loading', 'restoast'),
  api_auth_bind_register: change<UnboundAccount & RegisterForm, SignInRecord>('/api/auth/bind_register', 'otherBase', 'loading', 'restoast'),
  api_auth_third_login: ask<OauthLoginPayload, SignInRecord>('/api/auth/third_login', 'otherBase', 'restoast'),
}
