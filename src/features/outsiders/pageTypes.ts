import type { MessageReport } from '@/engines/messages'
import type { OutsideKey } from '@/server'
import type { Page } from '@/shell'

/** The keys as they stand in a link: each may be missing, or of any type. */
export type LinkedKey = { [Name in keyof OutsideKey]?: unknown }

declare module '@/shell' {
  interface PageTable {
    'pages/custom/h5CorrectiveReply': Page<LinkedKey>
    /** The order that the key names, its shipments under `link_id`, or the shipment `edit_id`. */
    'pages/custom/h5CorrectiveSupply': Page<
      LinkedKey & {
        state?: 'supply' | 'shipments' | 'sent' | 'shipmentsEdit'
        link_id?: string
        edit_id?: string
        /** The page was opened by a message. */
        isStorage?: 'yes'
        type?: 'look'
      },
      undefined,
      Partial<MessageReport>
    >
  }
}
