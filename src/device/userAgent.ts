export interface SystemEnv {
  isDingTalk: boolean
  isWeChatWork: boolean
  isiOS: boolean
  isAndroid: boolean
}

export function readUserAgent(userAgent = navigator.userAgent): SystemEnv {
  return {
    isDingTalk: userAgent.includes('DingTalk'),
    isWeChatWork: userAgent.includes('wxwork'),
    isiOS: /\(i[^;]+;( U;)? CPU.+Mac OS X/.test(userAgent),
    isAndroid: /Android|Adr/.test(userAgent),
  }
}
