import { expect, test, vi } from 'vitest'
import type { EnumFilterField, TimeFilterField } from '@/server'
import {
  chipsOf,
  choosePreset,
  filterOf,
  setBound,
  startsAfterEnd,
  toggleOption,
  withoutChip,
} from './filterFields'

const TIME: TimeFilterField = { type: 'time', key: 'sent', title: '时间' }
const KINDS: EnumFilterField = {
  type: 'enum',
  key: 'kind',
  title: '类型',
  value: ['采购', '报销'].map((text, param) => ({ text, param })),
}

test.each([
  ['2024/03/01', false, 1, '今天', '2024/03/01'],
  ['2024/03/01', false, 2, '近三天', '2024/02/28'],
  ['2024/03/04', false, 3, '本周', '2024/03/04'],
  ['2024/03/10', false, 3, '本周', '2024/03/04'],
  ['2024/03/10', false, 4, '本月', '2024/03/01'],
  ['2024/03/10', true, 3, '本年', '2024/01/01'],
  ['2024/03/31', true, 2, '近半年', '2023/09/30'],
  ['2023/08/28', true, 2, '近半年', '2023/02/28'],
  ['2023/08/29', true, 2, '近半年', '2023/02/26'],
  ['2024/08/31', true, 2, '近半年', '2024/02/29'],
])('on %s (long presets: %s) preset %i is %s, from %s', (today, select, index, showText, start) => {
  vi.setSystemTime(new Date(`${today} 15:30`))
  expect(filterOf([choosePreset({ ...TIME, select }, index)])).toEqual({
    sent: {
      start_date: Date.parse(start),
      end_date: Date.parse(`${today} 23:59:59`),
      showText,
      type: 'time',
    },
  })
})

test('a preset replaces the custom range, and a second tap clears it', () => {
  const week = choosePreset(setBound(TIME, 'start_date', '2024-03-05'), 3)
  expect(filterOf([choosePreset(week, 3)])).toEqual({})
})

test.each([
  ['2024-03-05', '', '2024-3-5 之后', false],
  ['', '2024-03-05', '2024-3-5 之前', false],
  ['2024-03-05', '2024-03-05', '2024-3-5~2024-3-5', false],
  ['2024-03-06', '2024-03-05', '2024-3-6~2024-3-5', true],
])('the range from "%s" to "%s" reads %s', (start, end, text, isWrong) => {
  const field = setBound(setBound(TIME, 'start_date', start), 'end_date', end)
  expect([chipsOf(field), startsAfterEnd(field)]).toEqual([[{ key: 'sent', text }], isWrong])
})

test('a field may word the chip of its custom range, not that of a preset', () => {
  const field = { ...TIME, rangeText: ({ start_date }: { start_date: unknown }) => `自${String(start_date)}` }
  const chips = [setBound(field, 'start_date', '2024-03-05'), choosePreset(field, 3)].flatMap(chipsOf)
  expect(chips.map(({ text }) => text)).toEqual([`自${Date.parse('2024/03/05')}`, '本周'])
})

test.each([
  [false, [1, 0], { kind: [0, 1] }],
  [false, [1, 1], {}],
  [true, [1, 0], { kind: 0 }],
  [true, [0, 0], {}],
])('single: %s, taps on %j give %j', (isSingle, taps, filter) => {
  expect(filterOf([taps.reduce(toggleOption, { ...KINDS, isSingle })])).toEqual(filter)
})

test('a chip takes away its own condition only', () => {
  const fields = [[0, 1].reduce(toggleOption, KINDS), { type: 'input', key: 'name', value: ' 赵 ' } as const]
  const left = fields
    .flatMap(chipsOf)
    .map((chip) => filterOf(fields.map((field) => withoutChip(field, chip))))
  expect(left).toEqual([{ kind: [1], name: ' 赵 ' }, { kind: [0], name: ' 赵 ' }, { kind: [0, 1] }])
})
