import { expect, test } from 'vitest'
import type { FlowNode, RecordValues } from '@/server'
import {
  canRejectTo,
  logTime,
  lookOf,
  markOf,
  nodeTime,
  shownNodes,
  stateText,
  withStarter,
} from './flowNodes'

const node = (step_type: string, act_type: string, statuses: (number | string)[]): FlowNode => ({
  node_id: step_type,
  step_name: '',
  step_type,
  act_type,
  mem: statuses.map((status) => ({ status })),
})

// prettier-ignore
test.each([
  ['start', '', [100], 'approved', true],
  ['approver', '', [], 'approved', false],
  ['approver', '', ['0'], 'proceed', false],
  ['approver', '', [1], 'nobe', false],
  ['approver', '', [10], 'refuse', false],
  ['approver', '', [20], 'approved', false],
  ['approver', 'and', [100, 0], 'proceed', false],
  ['approver', 'and', [100, 1], 'proceed', false],
  ['approver', 'and', [1, 1], 'nobe', false],
  ['approver', 'and', [100, 3], 'refuse', false],
  ['approver', 'and', [100, '100'], 'approved', true],
  ['approver', '', [20, 0], 'proceed', false],
  ['approver', '', [20, 100], 'approved', false],
  ['approver', '', [20, 20], 'nobe', false],
  ['approver', 'or', [2, 100], 'refuse', true],
  ['approver', 'or', [0, 100, 2], 'approved', true],
  ['approver', 'or', [1, 0], 'proceed', false],
  ['approver', 'or', [1, 1], 'nobe', false],
  ['notifier', '', [1], 'noread', false],
  ['notifier', '', [100], 'read', true],
  ['notifier', '', [20, 1, 100], 'noread', false],
  ['notifier', 'or', [1, 0], 'noread', false],
  ['notifier', 'or', [1, 100], 'approved', true],
  ['notifier', 'and', [1, 100], 'read', false],
])('a %s node "%s" with %j looks %s; a target of rejection: %s', (type, rule, statuses, look, isTarget) => {
  const given = node(type, rule, statuses)
  expect([lookOf(given), canRejectTo(given)]).toEqual([look, isTarget])
})

test('only their own mark tells that somebody has passed a node', () => {
  const mem = [
    { audit_user_id: '1', status: 1 },
    { audit_user_id: '2', status: 100 },
  ]
  const nodes = [{ ...node('approver', 'or', []), run_flow_id: '7', mem }]
  expect(['1', '2'].map((uid) => markOf(uid, '7', nodes)?.status)).toEqual([1, 100])
})

test('a circulation shows only its start and its readers', () => {
  const nodes = ['start', 'approver', 'notifier'].map((type) => node(type, '', [1]))
  expect(shownNodes(nodes, '1').map(({ node_id }) => node_id)).toEqual(['start', 'notifier'])
  expect(shownNodes(nodes, 2)).toHaveLength(3)
})

test.each([
  ['approver', 0, '审批中'],
  ['approver', 100, ''],
  ['notifier', '1', '未阅读'],
  ['notifier', 100, '已阅读'],
])('the state of a %s with status %s reads "%s"', (type, status, text) => {
  expect(stateText({ status }, node(type, '', []), [{ dict_label: '审批中', dict_value: '0' }])).toBe(text)
})

test('a time is in seconds or in ms, and none shows nothing', () => {
  const ms = new Date(2026, 7, 6, 14, 30, 5).getTime()
  expect([ms, String(ms / 1000)].map(nodeTime)).toEqual(['08月06日 14:30', '08月06日 14:30'])
  expect([ms, ms / 1000, 0, '0', '', undefined].map(logTime)).toEqual([
    ...['2026-08-06 14:30:05', '2026-08-06 14:30:05'],
    ...['', '', '', ''],
  ])
})

test('a record that does not name its starter has that of its flow', () => {
  const flow = [{ ...node('start', '', []), mem: [{ audit_user_id: '7' }] }, node('approver', '', [0])]
  const starterIn = (main: RecordValues) => withStarter({ data: { main }, flow }).data.main.origin_dept
  expect([starterIn({}), starterIn({ origin_dept: '8' })]).toEqual(['7', '8'])
})
