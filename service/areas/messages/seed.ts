import { DAY } from '../../../src/lib/time.ts'
import { QINGLING } from '../../people.ts'
import { sendMessage, sendSystemMessage } from '../../post.ts'
import type { World } from '../../world.ts'
import { companyName, type Membership } from '../companies/world.ts'

function seedMember(world: World, { userId, companyId }: Membership): void {
  sendMessage(world, userId, 'project', {
    name: companyId === QINGLING ? '云杉路综合管廊' : '望湖花园二期',
    type: 'repair',
    icon: 'repair',
    app_name: '项目补卡',
    title: '王有福申请补卡',
    url: '/pages/object/prj_attend/replacement',
    content: [
      { key: '班组', value: '钢筋班', is_row: 1, is_hidden: 1 },
      { key: '原因', value: '手机没电', is_row: 1, is_hidden: 1 },
    ],
    company_id: companyId,
    send_time: world.now() - 2 * DAY,
  })
  const company_name = companyName(world, companyId)
  sendSystemMessage(world, userId, {
    title: '加入企业',
    content: `您已加入【${company_name}】，去通讯录认识一下同事吧。`,
    send_time: world.now() - (companyId === QINGLING ? 30 : 2) * DAY,
    company_id: companyId,
    url: [{ title: '打开通讯录', url: '/pages/mine/catalog', company_name }],
  })
}

export function seedMessages(world: World): void {
  for (const membership of world.memberships) seedMember(world, membership)
}
