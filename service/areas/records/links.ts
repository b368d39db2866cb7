// What one application's forms take from the records of another.
import type { AssociationList } from '@/server/types'
import { ownMembership, paged, text, type Answers } from '../../call.ts'
import { applicationOf, listConfig, recordsOf, searchRecords } from './savedRecords.ts'

export const linkAnswers: Answers = {
  'POST /api/form/link'(call) {
    ownMembership(call, 'company_id')
    const application = applicationOf(call, 'target', 'app_id')
    const linkable = searchRecords(call, application)
      .filter(({ status }) => status !== 10)
      .map((entry) => ({ ...entry, status: entry.status === 100 ? '1' : '0' }))
    const config = listConfig(application)
    // Here a label stands between the marks by itself.
    const field_vice_show = config.head.field_vice_show?.replace(/([^\s：]+)：#\S+/g, '#$1#')
    return {
      data: {
        content: paged(call, linkable, 10),
        config: { ...config, head: { ...config.head, field_vice_show } },
      } satisfies AssociationList,
    }
  },

  'POST /api/form/detail'(call) {
    ownMembership(call, 'company_id')
    const [table, sign, value] = [text(call, 'link_table'), text(call, 'link_sign'), text(call, 'link_value')]
    const linked = recordsOf(call.world, applicationOf(call, 'target', 'app_id')).filter(
      ({ id, main }) => (sign === 'id' ? id : main[sign]) === value,
    )
    return { data: linked.flatMap(({ tables }) => tables[table] ?? []) }
  },
}
