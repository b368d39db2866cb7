import { expect, test } from 'vitest'
import { useForm, type Form } from '@/engines/forms'
import { settle, startApp } from '@/testing'
import { invoiceFields } from './invoiceFields'
import { splitsTax } from './splitsTax'

const stored = { jine: '113.00', shuilv: '13', shuiqianjine: '100.00', shuie: '13.00' }

test.each<[string, typed: Record<string, string>, others: Record<string, string>, parts: string[]]>([
  [
    'the rate, and the user the amount',
    { jine: '226.00', shuiqianjine: '200.00', shuie: '26.00' },
    { shuilv: '9', shuiqianjine: '103.67', shuie: '9.33' },
    ['207.34', '18.66'],
  ],
  [
    'the amount, and the user the parts',
    { shuiqianjine: '100.01', shuie: '12.99' },
    { jine: '226.00', shuiqianjine: '200.00', shuie: '26.00' },
    ['200.00', '26.00'],
  ],
  [
    'only a text, and the user the parts',
    { shuiqianjine: '100.01', shuie: '12.99' },
    { beizhu: '已核对' },
    ['100.01', '12.99'],
  ],
])('the parts add up if others have changed %s', async (_, typed, others, parts) => {
  const ids = { amount: 'jine', rate: 'shuilv', net: 'shuiqianjine', tax: 'shuie' }
  let form!: Form
  await startApp(() => (form = useForm({ valueKey: 'id', ...splitsTax(() => form, ids).rules })))
  const record = (main: Record<string, string>) => ({
    config: { table_field: invoiceFields('cl') },
    data: { main },
  })
  const cell = (id: string) => form.cells.value.find(({ field }) => field.id === id)
  form.load(record(stored))
  for (const [id, text] of Object.entries(typed)) cell(id)?.enter(text)
  form.inside.mergePresent(record({ ...stored, ...others }))
  await settle()
  expect([cell('shuiqianjine')?.text, cell('shuie')?.text]).toEqual(parts)
})
