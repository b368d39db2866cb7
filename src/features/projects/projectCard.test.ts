import { expect, test } from 'vitest'
import { figuresOf, linesOf } from './projectCard'

const project = { project_sn: 'A', project_name: '甲' }

test.each([
  [{}, '0 falling', '0%', '0%', '0%'],
  [{ hetongzongjine: '0.00', yuanhetongjine: '0.00', chengbenhetong: '5' }, '￥0.00万', '0%', '0%', '0%'],
  [
    { hetongzongjine: '1000.00', yuanhetongjine: '800', chengbenhetong: '1200.00', schedule_rate: 35 },
    '￥0.10万 rising',
    '0%',
    '0%',
    '35%',
  ],
  [
    {
      hetongzongjine: '1000.00',
      yuanhetongjine: 1200,
      chengbenhetong: '800.00',
      leijiwanchengchanzhi: '333.33',
    },
    '￥0.10万 falling',
    '20.00% rising',
    '33.33%',
    '0%',
  ],
  [{ hetongzongjine: '12345678.90', chengbenhetong: '12345678.90' }, '￥1234.57万 falling', '0%', '0%', '0%'],
])('the figures of %j', (own, ...texts) => {
  const shown = figuresOf({ ...project, ...own }).map(({ text, trend }) => [text, trend].join(' ').trim())
  expect(shown).toEqual(texts)
})

test.each([
  ['area', '12800.5', '面积：12,800.5㎡'],
  ['area', undefined, '面积：0㎡'],
  ['money', '1234567.00', '面积：1,234,567.00'],
  ['money', '', '面积：0'],
  ['text', '住宅', '面积：住宅'],
  ['text', '', '面积：暂无数据'],
] as const)('a line of type %s with %j reads %s', (type, value, text) => {
  const lines = linesOf({ ...project, mianji: value }, [{ sign: 'mianji', title: '面积', type }])
  expect(lines[0]).toBe(text)
})
