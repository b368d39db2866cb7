import { expect, test } from 'vitest'
import { oauthLoginPayload } from './outsideAccount'

const INFO = {
  openId: 'o',
  unionId: 'u',
  nickName: '老赵',
  figureurl_qq_2: 'qq.png',
  avatarUrl: 'wechat.png',
  gender_type: 1,
  gender: 2,
}
const SHARED = { openid: 'o', unionid: 'u', nickname: '老赵' }

test.each([
  ['qq', { type: 'qq', code: 'c', oauth_info: { ...SHARED, avatar: 'qq.png', gender: 1 } }],
  ['weixin', { type: 'wechat', code: 'c', oauth_info: { ...SHARED, avatar: 'wechat.png', gender: 2 } }],
] as const)("%s is sent in the server's names", (provider, payload) => {
  expect(oauthLoginPayload(provider, 'c', INFO)).toEqual(payload)
})

test.each([
  [{ nickName: '老赵', givenName: '铁柱' }, '老赵'],
  [{ nickName: '', givenName: '铁柱' }, '铁柱'],
  // Apple tells the name at the first sign-in only.
  [null, undefined],
])('the Apple name %j is sent as %s, without a code', (fullName, nickName) => {
  expect(oauthLoginPayload('apple', 'c', { openId: 'o', identityToken: 't', fullName })).toEqual({
    type: 'apple',
    oauth_info: { openid: 'o', identityToken: 't', nickName },
  })
})
