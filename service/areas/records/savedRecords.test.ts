// @vitest-environment node
import { expect, test } from 'vitest'
import { createService } from '../../app.ts'
import { createWorld } from '../../createWorld.ts'
import { DEMO_PEOPLE, QINGLING } from '../../people.ts'
import { issueToken } from '../accounts/signIn.ts'

const { master } = DEMO_PEOPLE

test.each<[string, Record<string, string>, string]>([
  ['请假申请', { kaishi: '2026-05-20', jieshu: '2026-05-20' }, '保存成功'],
  ['请假申请', { kaishi: '2026-05-20', jieshu: '2026-05-19' }, '结束日期不能早于开始日期'],
  [
    '分包产值',
    { chanzhiqujiankaishi: '2026-05-31', chanzhiqujianjieshu: '2026-05-01' },
    '产值区间结束不能早于产值区间开始',
  ],
])('%s %o: %s', async (name, values, expected) => {
  const world = createWorld()
  const application = world.applications.find(
    ({ app_name, companyId }) => app_name === name && companyId === QINGLING,
  )
  const { table_field = [], flow = [] } = application?.form ?? {}
  const entries = table_field.map((field) => ({ ...field, value: values[field.field_sign] ?? '' }))
  const answer = await createService(world).request('/service/api/api/companyApplication/save', {
    method: 'POST',
    headers: { token: issueToken(world, master.id).token },
    body: JSON.stringify({
      company_id: QINGLING,
      uid: master.id,
      ca_id: application?.ca_id,
      table_field: entries,
      flow: flow.map(({ node_id }) => ({ node_id })),
      expedite_status: 0,
    }),
  })
  expect(await answer.json()).toMatchObject({ msg: expected })
})
