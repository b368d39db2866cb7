import { expect, test } from 'vitest'
import { field } from '@/engines/forms/model/samples'
import { leftAmount, typedAmount, validate } from './businessPlan'

const rows = (...amounts: string[]) =>
  amounts.map((jihuajine, index) => ({ kemu: `第${index + 1}`, jihuajine }))
const department = (kemu: string, jihuajine: string) => ({ kemu, jihuajine })

test.each([
  [['0.1', '0.2', '0', '0'], [department('工程部', '0.3')], undefined],
  [['0', '0', '0', '0'], [department('', '')], undefined],
  [['1', '1', '1', ''], [department('工程部', '')], '季度计划金额不能为空, 请检查'],
  [Array<string>(12).fill(''), [], '月度计划金额不能为空, 请检查'],
  [['1', '1', '1', '1.2.3'], [], '请正确输入【第4】'],
  [['1', '1', '1', '1'], [department('', '4')], '部门计划中已填写金额，部门不能为空, 请检查'],
  [['1', '1', '1', '1'], [department('工程部', '')], '部门计划中已选择部门，金额不能为空, 请检查'],
  [['1', '1', '1', '1'], [department('工程部', '3.99')], '季度计划和部门计划金额不一致，请检查'],
])('a plan of %j among %j is refused by %s', (amounts, departments, refusal) => {
  const fields = [
    field('slot', 'datePlan', { value: rows(...amounts) }),
    field('slot', 'departmentPlan', { value: departments }),
  ]
  expect(validate(fields)).toBe(refusal)
})

test.each([
  ['', '', ''],
  ['12', '12', '12.00'],
  ['12.50', '12.5', '12.50'],
  ['0', '0', '0.00'],
  ['1,200元', '1,200元', '1200.00'],
  ['十二', '十二', '十二'],
])('"%s" is typed as "%s", and left as "%s"', (text, typed, left) => {
  expect([typedAmount(text), leftAmount(text)]).toEqual([typed, left])
})
