import type { UnboundAccount } from '@/server'
import type { Page } from '@/shell'
import type { AgreementType, StatementType } from './systemTexts'

interface AgreementQuery {
  type: AgreementType
  /** Fetches the text even when one is stored. */
  forceUpdate?: boolean
  noHead?: boolean
}

/** A text of the page that opens this one. It is a message, since no link may show its own text in the app. */
interface CusRichtext {
  htmltitle: string
  htmltext: string
}

interface RegisterQuery {
  /** Absent when the message asks for a binding. */
  type?: 'register' | 'forget' | 'editPassword'
  phone?: string
  /** Asks for the SMS code as soon as the page is ready. */
  getCode?: boolean
}

/** This is a message, since no link may start a binding, or choose the account that is bound to the user's number. */
interface Binding {
  three: UnboundAccount
  /** The number that has been verified already, and the server's mark for that. */
  verified?: { phone: string; sign: string }
}

export interface DingTalkEntry {
  corpId?: string
  appMethod?: string
}

declare module '@/shell' {
  interface PageTable {
    'pages/login/register': Page<RegisterQuery, undefined, Binding>
    /** The message is shown in place of the service's own text. */
    'pages/login/richtext': Page<Partial<AgreementQuery>, undefined, CusRichtext>
    'pages/login/c-ponents/dingdingLogin': Page<DingTalkEntry>
    /** Answers with the new number. */
    'pages/mine/settingPhone': Page<Record<string, never>, string, Binding>
    /** No link may bring the code: a user who confirms a stranger's code signs in on the stranger's computer. */
    'pages/mine/pcOAuth': Page<Record<string, never>, undefined, { code: string }>
    'pages/mine/statement': Page<{ type: StatementType }>
  }
}
