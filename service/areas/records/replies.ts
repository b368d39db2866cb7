import type { MsgRecord } from '@/server/types'
import { sendMessage } from '../../post.ts'
import type { World } from '../../world.ts'
import { membersOf } from '../companies/world.ts'
import { applicationOfRecord } from './savedRecords.ts'
import type { SavedRecord } from './world.ts'

/** The whole company hears that a finding has been put right, and by whom if they have an account. */
export function tellOfReply(
  world: World,
  record: SavedRecord,
  by: string,
  sent: Pick<Partial<MsgRecord>, 'send_time' | 'is_read'> = {},
): void {
  const { companyId: company_id, form } = applicationOfRecord(world, record)
  const finding = String(form.head.field_main_title).replace(/#(\w+)#/g, (_, sign: string) =>
    String(record.main[sign]),
  )
  for (const { userId } of membersOf(world, company_id)) {
    sendMessage(world, userId, 'project', {
      company_id,
      name: String(record.main.source_prj_name),
      type: 'reply',
      icon: 'reply',
      app_name: '整改回复',
      title: `${finding}已整改`,
      content: by ? [{ key: '整改人', value: by, is_row: 1 }] : [],
      url: '/pages/workbench/details',
      ca_id: record.ca_id,
      skip_id: record.id,
      ...sent,
    })
  }
}
