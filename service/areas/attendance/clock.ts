import type { AttendToday, ClockRecord } from '@/server/types'
import { SECOND } from '../../../src/lib/time.ts'
import { currentMembership, oneOf, Refusal, text, wholeNumber, type Answers, type Call } from '../../call.ts'
import { dayAt, groupOn, planOn, punchesOn, timedShift, workingTimes } from './days.ts'
import type { HeldGroup } from './world.ts'

const CHANGED = '考勤组或班次已变更，请刷新后重试'

function checkOutside(call: Call, group: HeldGroup): void {
  if (!group.enable_outside_check) throw new Refusal('不允许外勤打卡!')
  if (group.enable_outside_camera && !text(call, 'outside_image')) throw new Refusal('请上传拍照!')
  if (group.enable_outside_remark && !text(call, 'outside_remark')) throw new Refusal('请填写备注!')
}

export const clockAnswers: Answers = {
  'GET /application/attend/index'(call) {
    const { world } = call
    const member = currentMembership(call)
    const day = dayAt(world, member, world.now())
    const [plan, group] = [planOn(world, member, day), groupOn(world, member, day)]
    const clock = punchesOn(world, member, day).map(({ record }) => record)
    if (!plan || !group) return { data: { group: [], shift: [], clock } satisfies AttendToday }
    const { userIds, joinedBy, ...shown } = group
    const repair = plan.rules.find(({ group_ids }) => group_ids.includes(group.id))
    const shift = timedShift(world, member, day) ?? ''
    const text_list = workingTimes(plan, group)
    return { data: { group: { ...shown, repair }, shift, clock, text_list } satisfies AttendToday }
  },

  'POST /application/attend/clock'(call) {
    const { world, fields } = call
    const member = currentMembership(call)
    oneOf(call, 'user_id', [member.userId])
    oneOf(call, 'from_type', ['start', 'end'])
    const day = dayAt(world, member, wholeNumber(call, 'clock_time', 1) * SECOND)
    const [group, shift] = [groupOn(world, member, day), timedShift(world, member, day)]
    const isOutside = oneOf(call, 'type', [1, 2]) === 2
    if (group && isOutside) checkOutside(call, group)
    const section = shift?.section.find(({ id }) => id === fields.section_id)
    if (fields.section_id !== section?.id || (shift && !section)) throw new Refusal(CHANGED)
    if (section && (fields.group_id !== group?.id || fields.shift_id !== shift?.id))
      throw new Refusal(CHANGED)
    const { userId, companyId } = member
    world.punches.push({ userId, companyId, day, record: fields as unknown as ClockRecord })
    return { msg: '打卡成功' }
  },
}
