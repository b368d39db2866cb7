import { expect, test } from 'vitest'
import { DAY } from '@/lib'
import { authApi } from '@/server'
import { settle, startApp } from '@/testing'
import { finishSignIn, useMineStore, useSessionStore } from '.'

test('who has signed out and looks up an SMS code in another app can set a new password', async () => {
  const app = await startApp()
  await finishSignIn({ token: 'T', expires: DAY, user_info: { id: '7' } })
  void useMineStore().userInfoAjax()
  await app.last().answer({ code: 1, data: { user: { id: '7' }, company: { id: '1', name: '甲' } } })
  useSessionStore().signOut()
  document.dispatchEvent(new Event('visibilitychange'))
  const passwords = { password: 'First1234', password_confirmation: 'First1234' }
  const form = { phone: '13800000001', code: '1234', ...passwords, invite_code: '', username: '' }
  void authApi.api_auth_reset_pass(form)
  await settle()
  expect(app.last().url).toContain('reset_pass')
})
