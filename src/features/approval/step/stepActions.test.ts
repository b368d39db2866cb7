import { expect, test } from 'vitest'
import { createid, rejectOptionsOf } from './stepActions'

test('a node id is the time in base 64 and four symbols; it has no "~", and only its first "-" is replaced', () => {
  const drawing =
    (...digits: number[]) =>
    () =>
      (digits.pop() ?? 0) / 64
  expect(createid(64 ** 6 + 19 * 64 + 45, drawing(1, 1, 1, 1))).toBe('10000gG1111')
  expect(createid(62, drawing(63, 62, 63, 62))).toBe('_--')
})

test('every passed node gets a label of its own', () => {
  const nodes = ['发起人', '审核', '审核（1）', '审核', '终审'].map((step_name, index) => ({
    node_id: `n${index}`,
    step_name,
    step_type: 'approver',
    mem: [{ status: index < 4 ? 100 : 0 }],
  }))
  expect(rejectOptionsOf(nodes).map(({ dict_label, dict_value }) => `${dict_value} ${dict_label}`)).toEqual([
    'n0 发起人',
    'n1 审核（2）',
    'n2 审核（1）',
    'n3 审核（3）',
  ])
})

test('a record that was sent back may be rejected to what has passed again, and not to what lies ahead', () => {
  const turn = (node_id: string, ...statuses: number[]) => ({
    node_id,
    step_name: node_id,
    step_type: 'approver',
    mem: statuses.map((status) => ({ status })),
  })
  const before = [turn('询价', 100), turn('会签', 100), turn('审核', 100), turn('终审', 2)]
  const handedOver = 20
  const again = [turn('询价', handedOver, 100), turn('会签', 0), turn('审核', 1), turn('终审', 1)]
  const labels = rejectOptionsOf([turn('发起人', 100), ...before, ...again]).map(
    ({ dict_label }) => dict_label,
  )
  expect(labels).toEqual(['发起人', '询价'])
})
