// A rule for the cards that replace punches, as its editor holds it.
import type { RepairRule, RuleForm, RuleInfo } from '@/server'
import type { FormRow } from '@/widgets'

/** The faults that a card may replace, in the order of `supply_types`. */
const FAULTS = { miss: '缺卡补卡', late: '迟到补卡', early: '早退补卡' }
type Fault = keyof typeof FAULTS

export interface RuleDraft extends Omit<RepairRule, 'id' | 'supply_types'>, Record<Fault, 0 | 1> {
  /** The name of whoever is in charge. */
  owner: string
}

export const newRule = (): RuleDraft => ({
  name: '',
  enable: 1,
  max_times: 3,
  miss: 1,
  late: 1,
  early: 1,
  owner_id: '',
  owner: '',
  group_ids: [],
})

export function readRule({
  name,
  enable,
  max_times,
  supply_types,
  owner_id,
  ...stored
}: RuleInfo): RuleDraft {
  const [miss = 0, late = 0, early = 0] = supply_types.split(',').map((flag) => (flag === '1' ? 1 : 0))
  const group_ids = stored.group_list.map(({ id }) => id)
  return {
    name,
    enable,
    max_times,
    miss,
    late,
    early,
    owner_id,
    owner: stored.owner?.username ?? '',
    group_ids,
  }
}

export function toForm({ miss, late, early, owner, ...draft }: RuleDraft): RuleForm {
  return { ...draft, supply_types: [miss, late, early].join() }
}

export function rowsOf(draft: RuleDraft): FormRow[] {
  const { name, group_ids, owner, enable, max_times } = draft
  const typed = { kwType: 'text', placeholder: '请输入...' } as const
  const switched = { kwType: 'switch', hideRIcon: true } as const
  const faults = Object.entries(FAULTS).map(([param, title]) => ({
    title,
    param,
    ...switched,
    value: draft[param as Fault],
  }))
  return [
    { title: '规则名称', param: 'name', ...typed, value: name },
    {
      title: '应用范围',
      param: 'group_ids',
      kwType: 'bringback',
      value: group_ids.length > 0 ? `共${group_ids.length}个考勤组` : '',
      placeholder: '选择考勤组',
    },
    { title: '负责人', param: 'owner_id', kwType: 'bringback', value: owner, placeholder: '未设置' },
    { title: '允许补卡', param: 'enable', ...switched, value: enable },
    ...(enable
      ? [
          {
            title: '每月可提交补卡次数',
            param: 'max_times',
            ...typed,
            inputMode: 'numeric',
            value: max_times,
          } as const,
          ...faults,
        ]
      : []),
  ]
}
