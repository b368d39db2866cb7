import { expect, test } from 'vitest'
import { field } from '../model/samples'
import { chipText, continued, criteriaOf, criterionOf, getResult, type Criterion } from './criteria'

const choice = field('Choice', 'f', { type: 'single', option: ['甲', '乙'] })

const date = { ...field('Data', 'f'), element: 'Date' as const }

test.each<[Criterion['field'], Partial<Criterion>, unknown, string]>([
  [field('Textbox', 'f', { value: '默认' }), {}, undefined, ''],
  [field('Money', 'f'), { value2: '100' }, ['', '100'], '小于100'],
  [field('Money', 'f'), { value: '100' }, ['100', ''], '大于100'],
  [field('Money', 'f'), { value: '1', value2: '2' }, ['1', '2'], '1-2'],
  [field('Data', 'f'), { value: '2026-01-01' }, ['2026-01-01', null], ''],
  [
    field('Data', 'f'),
    { value: '2026-01-01', value2: '2026-02-01' },
    ['2026-01-01', '2026-02-01'],
    '2026-01-01 至 2026-02-01',
  ],
  [date, { value: '2026-01-01' }, ['2026-01-01', null], ''],
  [{ ...date, showsOpenEnd: true }, { value: '2026' }, ['2026', null], '2026 至  - -'],
  [{ ...date, showsOpenEnd: true }, { value2: '2026' }, ['', '2026'], ''],
  [choice, { labels: ['乙', '甲'] }, ['乙', '甲'], '乙,甲'],
  [{ ...choice, code: 'x' }, { labels: ['乙', '甲'] }, ['乙', '甲'], '甲,乙'],
])('%j with %j is sent as %j and shown as %j', (defined, entered, field_value, chip) => {
  const config = { head: {}, search: [{ field_id: 'f' }, { field_id: 'withdrawn' }], field: { f: defined } }
  const criteria = criteriaOf(config).map((criterion) => ({ ...criterion, ...entered }))
  expect(getResult(criteria)).toEqual(field_value && { f: { field_value, field_type: defined.element } })
  expect(criteria.map(chipText)).toEqual([chip])
  const goneOn = criteria.map((held) =>
    continued(criterionOf(held.field_id, held.field), getResult([held])?.[held.field_id]),
  )
  expect(goneOn.map(chipText)).toEqual([chip])
})
