import type { FormField } from '@/server'
import { criterion, PROJECT } from '../register/filters'
import type { Grouping } from '../register/useRegister'

const DAYS = 'laikuanriqi'
const PAYER = 'fukuangfang'

export const incomeCriteria: readonly FormField[] = [
  PROJECT,
  criterion('Textbox', PAYER, '付款方'),
  criterion('Data', DAYS, '记账日期', { dataType: 'date' }),
  criterion('Choice', 'gongchengkuanleixing', '工程款类型', { isDict: true, code: 'sys_gck_type' }),
]

export const INCOME_GROUPINGS: readonly Grouping[] = [
  { name: '按记账日期分组', group_type: 1, criterion: DAYS },
  { name: '按工程款类型分组', group_type: 2 },
  { name: '按付款方分组', group_type: 3, criterion: PAYER },
]
