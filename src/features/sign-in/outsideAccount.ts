import { device, type OAuthProvider, type OutsideUserInfo } from '@/device'
import { isObject } from '@/lib'
import type { OauthLoginPayload } from '@/server'
import { popup } from '@/store'

/** Per provider: the server's word for it, and the provider's names for the avatar and the gender. */
const typeObj = {
  qq: { type: 'qq', avatar: 'figureurl_qq_2', gender: 'gender_type' },
  weixin: { type: 'wechat', avatar: 'avatarUrl', gender: 'gender' },
} as const

export function oauthLoginPayload(
  provider: OAuthProvider,
  code: string,
  info: OutsideUserInfo,
): OauthLoginPayload {
  const openid = info.openId
  if (provider === 'apple') {
    const { email, authorizationCode, identityToken } = info
    const { nickName, givenName } = isObject(info.fullName) ? info.fullName : {}
    // The server expects a `nickName` from Apple, but a `nickname` from the others.
    return {
      type: 'apple',
      oauth_info: { openid, email, nickName: nickName || givenName, authorizationCode, identityToken },
    }
  }
  const { type, avatar, gender } = typeObj[provider]
  return {
    type,
    code,
    oauth_info: {
      openid,
      nickname: info.nickName,
      avatar: info[avatar],
      unionid: info.unionId,
      gender: info[gender],
    },
  }
}

/** Lets the user authorise an outside account. Gives nothing after a failure, which is shown, or a cancel. */
export async function outsideAccount(
  provider: OAuthProvider,
  purpose: 'signIn' | 'link',
): Promise<OauthLoginPayload | undefined> {
  let showCancel = false
  try {
    const authorised = await device.authorize(provider)
    if (!authorised && purpose === 'signIn') return undefined
    if (!authorised) throw new Error('已取消授权')
    showCancel = purpose === 'signIn'
    return oauthLoginPayload(provider, authorised.code ?? '', await device.getOutsideUserInfo(provider))
  } catch (error) {
    popup.open({
      title: '错误',
      content: (error instanceof Error && error.message) || '请求错误',
      showCancel,
    })
    return undefined
  }
}
