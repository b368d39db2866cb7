import type { MsgLine, MsgMethod, MsgRecord } from '@/server/types'
import { DAY } from '../../../src/lib/time.ts'
import { QINGLING } from '../../people.ts'
import { sendMessage, sendSystemMessage } from '../../post.ts'
import type { World } from '../../world.ts'
import type { Membership } from '../companies/world.ts'

type Sample = [method: MsgMethod, age: number, fields: Partial<MsgRecord>]

const lines = (pairs: Record<string, string>): MsgLine[] =>
  Object.entries(pairs).map(([key, value]) => ({ key, value, is_row: 1, is_hidden: 1 }))

function samplesFor(project: string): Sample[] {
  const onSite = (
    type: string,
    app_name: string,
    title: string,
    url: string,
    pairs: Record<string, string>,
  ) => ({
    name: project,
    type,
    icon: type,
    app_name,
    title,
    url,
    content: lines(pairs),
  })
  return [
    [
      'project',
      2 * DAY,
      onSite('repair', '项目补卡', '王有福申请补卡', '/pages/object/prj_attend/replacement', {
        班组: '钢筋班',
        原因: '手机没电',
      }),
    ],
  ]
}

function seedMember(world: World, { userId, companyId }: Membership): void {
  const project = companyId === QINGLING ? '云杉路综合管廊' : '望湖花园二期'
  samplesFor(project).forEach(([method, age, fields], index) => {
    const skip_id = `${companyId}0${index}`
    sendMessage(world, userId, method, {
      ...fields,
      skip_id,
      company_id: companyId,
      send_time: world.now() - age,
    })
  })
  const company_name = world.companies.find(({ id }) => id === companyId)?.name
  sendSystemMessage(world, userId, {
    title: '加入企业',
    content: `您已加入【${company_name ?? ''}】，去通讯录认识一下同事吧。`,
    send_time: world.now() - (companyId === QINGLING ? 30 : 2) * DAY,
    company_id: companyId,
    url: [{ title: '打开通讯录', url: '/pages/mine/catalog', company_name }],
  })
}

export function seedMessages(world: World): void {
  for (const membership of world.memberships) seedMember(world, membership)
}
