import { expect, test } from 'vitest'
import { cellBySign, useForm, type Form } from '@/engines/forms'
import { showFault } from '@/engines/forms/saveSteps'
import { settle, startApp } from '@/testing'
import { useNewGuaranteeRules } from './guarantee'
import { guaranteeFields } from './guaranteeFields'

async function startGuarantee(stored?: Record<string, unknown>) {
  let form!: Form
  await startApp(() => (form = useForm(useNewGuaranteeRules(() => form))))
  if (stored) form.load({ config: { table_field: [...guaranteeFields] }, data: { main: stored } })
  else form.start({ table_field: [...guaranteeFields] })
  await settle()

  const cell = (sign: string) => {
    const found = cellBySign(form, sign)
    if (!found) throw new Error(`No field is called ${sign}`)
    return found
  }
  return {
    form,
    cell,
    paid: () => ['baozhengjinjine', 'shouxufeijine', 'zhifujine'].map((sign) => cell(sign).text),
    /** Enters an input, types the text if there is one, and leaves the input. */
    visit: async (sign: string, text?: string) => {
      form.typedKey.value = cell(sign).key
      if (text !== undefined) cell(sign).enter(text)
      form.inside.options.cusBlur?.(cell(sign).field, text !== undefined)
      form.typedKey.value = undefined
      await settle()
    },
    pick: async (id: string, back: Record<string, unknown>) => {
      for (const [sign, value] of Object.entries(back)) cell(sign).enter(value)
      await form.inside.options.bringbackChange?.({ id, back })
      await settle()
    },
  }
}

const request = { baohanjine: '1000.00', baozhengjinjine: '300', shouxufeijine: '150' }

test('the fees of a request add up, and follow what is adjusted by hand, to the last digit', async () => {
  const { paid, visit, pick } = await startGuarantee()
  await pick('iP9dW6kK9cB', request)
  expect(paid()).toEqual(['300', '150', '450'])

  await visit('baozhengjinbili', '0.07')
  expect(paid()).toEqual(['0.7', '150', '150.7'])
  await visit('shouxufeibili', '1.5')
  await visit('qishu', '2')
  expect(paid()).toEqual(['0.7', '30', '30.7'])

  await visit('shouxufeijine', '28')
  await visit('qishu')
  expect(paid()).toEqual(['0.7', '28', '28.7'])
  await pick('wG0mW9eN9zP', {})
  expect(paid()).toEqual(['', '', '0'])
})

test('a stored total stays as it is until one of its amounts changes', async () => {
  const { paid, visit } = await startGuarantee({ ...request, zhifujine: '400.00' })
  await visit('baohanmingcheng', '中国银行')
  await visit('baozhengjinjine')
  expect(paid()[2]).toBe('400.00')
  await visit('baozhengjinjine', '300.01')
  expect(paid()[2]).toBe('450.01')
})

const stored = { ...request, shouxufeibili: '5', qishu: '3', zhifujine: '400.00' }

test.each<[string, typed: Record<string, string>, others: Record<string, string>, string[]]>([
  ['a total that they have typed', {}, { baozhengjinjine: '310' }, ['310', '150', '400.00']],
  [
    'the other amount',
    { baozhengjinjine: '310' },
    { shouxufeijine: '160', zhifujine: '460' },
    ['310', '160', '470'],
  ],
  [
    'the same amount',
    { baozhengjinjine: '310' },
    { baozhengjinjine: '320', zhifujine: '470' },
    ['310', '150', '460'],
  ],
  [
    'the other factor',
    { qishu: '4' },
    { shouxufeibili: '6', shouxufeijine: '180', zhifujine: '480' },
    ['300', '240', '540'],
  ],
  [
    'one factor of a fee that had none',
    { qishu: '2' },
    { shouxufeijine: '0', zhifujine: '300' },
    ['300', '100', '400'],
  ],
  [
    'only a text',
    { baozhengjinjine: '310', zhifujine: '420' },
    { baohanmingcheng: '工行' },
    ['310', '150', '420'],
  ],
])('others have changed %s meanwhile', async (_, typed, others, amounts) => {
  const { form, paid, visit } = await startGuarantee(stored)
  for (const [sign, text] of Object.entries(typed)) await visit(sign, text)
  form.inside.mergePresent({
    config: { table_field: [...guaranteeFields] },
    data: { main: { ...stored, ...others } },
  })
  await settle()
  expect(paid()).toEqual(amounts)
})

test('a fee that is missing while the fees are folded unfolds them', async () => {
  const { form, cell } = await startGuarantee()
  showFault(form.inside, { message: '', cells: [cell('qishu')] })
  const isHidden = (id: string) => form.fields.value.find((field) => field.id === id)?.isHidden
  expect([isHidden('nR1hL2wB7uM'), isHidden('qY7fZ3mU0wB'), isHidden('uE3sZ9gD3sR')]).toEqual([
    true,
    false,
    true,
  ])
})
