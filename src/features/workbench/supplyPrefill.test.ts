import { expect, test } from 'vitest'
import { newFields } from '@/engines/forms/model/makeFields'
import { field, list } from '@/engines/forms/model/samples'
import type { Field } from '@/server'
import { supplyPrefill } from './supplyPrefill'

test('a shipment fills the fields that it knows, and gives every table rows of its own', () => {
  const definition = [
    field('Textbox', 'source_prj_name'),
    field('Textbox', 'gongyingshang'),
    field('Textbox', 'beizhu', { value: '默认' }),
    field('Textbox', 'fqr'),
    list('first', [], [], { pattern: '2' }),
    list('second', [], []),
  ]
  const row = { id: '3', m_id: '4', company_id: '11', cailiao: '中砂', shuliang: '2', jine: '180' }
  const from = { id: '9', project_name: '管廊', gongyingshang: '宏达', beizhu: '', fqr: '下单人' }
  const fields = newFields(definition, supplyPrefill(definition, { list: [row], from }))

  expect(fields.slice(0, 4).map(({ value }) => value)).toEqual(['管廊', '宏达', '默认', ''])
  const [first, second] = (fields.slice(4) as Field<'List'>[]).map(({ listData }) => listData.rowData)
  expect(first).toEqual([{ cailiao: '中砂', rukushuliang: '2', rukujine: '180', pk_id: '' }])
  expect(second).toEqual(first)
  expect(second?.[0]).not.toBe(first?.[0])
})
