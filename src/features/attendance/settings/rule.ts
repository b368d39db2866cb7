// A rule for the cards that replace punches, as its editor holds it.
import type { RepairRule, RuleForm, RuleInfo } from '@/server'

export interface RuleDraft extends Omit<RepairRule, 'id' | 'max_times' | 'supply_types'> {
  max_times: string
  /** The faults that a card may replace, in the order of `supply_types`. */
  miss: 0 | 1
  late: 0 | 1
  early: 0 | 1
  /** The name of whoever is in charge. */
  owner: string
}

export const newRule = (): RuleDraft => ({
  name: '',
  enable: 1,
  max_times: '3',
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
    max_times: String(max_times),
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
