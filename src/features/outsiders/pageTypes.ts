import type { MessageReport } from '@/engines/messages'
import type { OutsideKey } from '@/server'
import type { Page } from '@/shell'

/** Whatever a link says. */
export type LinkedKey = { [Name in keyof OutsideKey]?: unknown }

declare module '@/shell' {
  interface PageTable {
    'pages/custom/h5CorrectiveReply': Page<LinkedKey>
    /** The order that the key names, its deliveries under `link_id`, or the delivery `edit_id`. */
    'pages/custom/h5CorrectiveSupply': Page<
      LinkedKey & {
        state?: 'supply' | 'shipments' | 'sent' | 'shipmentsEdit'
        link_id?: string
        edit_id?: string
        /** A message has opened it. */
        isStorage?: 'yes'
        type?: 'look'
      },
      undefined,
      Partial<MessageReport>
    >
  }
}
