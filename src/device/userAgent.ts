export interface SystemEnv {
  isDingTalk: boolean
  isWeChatWork: boolean
  isiOS: boolean
  isAndroid: boolean
}

export function readUserAgent(): SystemEnv {
  const { userAgent } = navigator
  return {
    isDingTalk: userAgent.includes('DingTalk'),
    isWeChatWork: userAgent.includes('wxwork'),
    isiOS: /\(i[^;]+;( U;)? CPU.+Mac OS X/.test(userAgent),
    isAndroid: /Android|Adr/.test(userAgent),
  }
}
