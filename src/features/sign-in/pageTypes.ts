import type { UnboundAccount } from '@/server'
import type { Page } from '@/shell'
import type { AgreementType, StatementType } from './systemTexts'

interface AgreementQuery {
  type: AgreementType
  /** Fetches the text even when one is stored. */
  forceUpdate?: boolean
  noHead?: boolean
}

/** Any page's own text, such as the explanation of an application. */
interface CusRichtext {
  htmltitle: string
  htmltext: string
}

interface RegisterQuery {
  type: 'register' | 'forget' | 'bind' | 'editPassword'
  phone?: string
  /** Asks for the SMS code as soon as the page is ready. */
  getCode?: boolean
}

/** A message, not a query: no link may name the account that gets bound to the user's number. */
interface Binding {
  three: UnboundAccount
}

declare module '@/shell' {
  interface PageTable {
    'pages/login/index': Page
    'pages/login/register': Page<RegisterQuery, undefined, Binding>
    'pages/login/richtext': Page<AgreementQuery | CusRichtext>
    'pages/mine/settingPhone': Page<{ type?: 'bind' }, undefined, Binding>
    'pages/mine/statement': Page<{ type: StatementType }>
  }
}
