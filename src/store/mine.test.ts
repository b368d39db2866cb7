import { expect, test } from 'vitest'
import type { UserInfoAnswer } from '@/server'
import { startApp } from '@/testing'
import { useMineStore, type CartItem } from '.'

const inCompany = (id: string) => ({ user: { id: '101' }, company: { id } }) as UserInfoAnswer
const row = (id: string, isChecked = true) => ({ solution: { id }, isChecked }) as CartItem

test('the cart holds one row per solution, per company and user', async () => {
  await startApp()
  const mine = useMineStore()
  /** Forgets the user first: a mere switch of company would open the old company's pages again, even after this test. */
  function enter(companyId: string) {
    mine.forgetUser()
    mine.setUserInfo(inCompany(companyId))
    mine.initCartFn()
  }
  enter('11')
  for (const id of ['a', 'b', 'c', 'd']) mine.addCartFn(row(id))
  mine.addCartFn(row('c', false))
  mine.delCartFn([row('b'), row('a'), row('x')])
  expect(mine.cartData).toEqual([row('c', false), row('d')])
  expect(localStorage.getItem('cart11101')).toBe(JSON.stringify(mine.cartData))

  enter('12')
  expect(mine.cartData).toEqual([])
  enter('11')
  expect(mine.cartData).toEqual([row('c', false), row('d', false)])
})

test('what the user has not entered yet is empty, however the server says so', async () => {
  const app = await startApp()
  const mine = useMineStore()
  void mine.userInfoAjax()
  await app.last().answer({ code: 1, data: { user: { id: '101', username: null }, company: null } })
  expect(mine.user_info).toMatchObject({
    user: { id: '101', username: '', site_data: [] },
    company: { id: '' },
  })
})

test('a slow older user record does not replace a newer one', async () => {
  const app = await startApp()
  const mine = useMineStore()
  void mine.userInfoAjax()
  void mine.userInfoAjax()
  await app.sent[1]?.answer({ code: 1, data: inCompany('12') })
  await app.sent[0]?.answer({ code: 1, data: inCompany('11') })
  expect(mine.user_info.company.id).toBe('12')
})

test('a picture goes up as a form', async () => {
  const app = await startApp()
  void useMineStore().editPicAjax({ path: new File(['x'], '头像.png') })
  expect(app.last().method).toBe('POST')
  expect([...(app.last().body as FormData)]).toMatchObject([
    ['type', 'image'],
    ['file', { name: '头像.png' }],
  ])
})
