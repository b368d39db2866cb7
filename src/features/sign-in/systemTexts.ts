// Which of the service's texts a page shows, under which title. A query may come from a link, so any type may arrive.
import { textOf } from '@/lib'
import type { SystemTexts } from '@/server'

interface TitledText {
  title: string
  html: string
}

export type AgreementType = keyof SystemTexts

const AGREEMENT_TITLES = new Map<AgreementType, string>([
  ['system_serve_agreement', 'Quenvoro服务协议'],
  ['system_privacy_policy', '隐私政策'],
  ['system_thirdparty_sdk', '第三方SDK 收集使用信息说明'],
])

const STATEMENTS = {
  sm: { title: '特别声明', field: 'system_statement' },
  bz: { title: '使用帮助', field: 'system_help' },
  ys: { title: '隐私政策', field: 'system_privacy_policy' },
  fw: { title: '服务协议', field: 'system_serve_agreement' },
  bq: { title: '版权信息', field: 'system_copyright' },
} satisfies Record<string, { title: string; field: keyof SystemTexts }>

export type StatementType = keyof typeof STATEMENTS

export function agreementTitle(type: AgreementType | undefined): string {
  return (type && AGREEMENT_TITLES.get(type)) ?? ''
}

export function statementOf(
  type: StatementType,
  texts: SystemTexts | undefined,
  isDingTalk: boolean,
): TitledText {
  if (!texts || !Object.hasOwn(STATEMENTS, type)) return { title: '', html: '' }
  const { title, field } = STATEMENTS[type]
  const html = textOf(texts[field])
  // Inside DingTalk the policy's first link is plain text; the later ones stay.
  if (type !== 'ys' || !isDingTalk) return { title, html }
  return { title, html: html.replace('<a', '<span').replace('</a>', '</span>') }
}
