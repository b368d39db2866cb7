import { expect, test } from 'vitest'
import { cellBySign, useForm, type Form } from '@/engines/forms'
import { settle, startApp } from '@/testing'
import { bond, bondAsText } from './bond'
import { bondFields } from './bondFields'

async function startBond(stored: Record<string, unknown>) {
  let form!: Form
  await startApp(() => (form = useForm(bond.useRules?.(() => form))))
  form.load({ config: { table_field: [...bondFields] }, data: { main: stored } })
  await settle()

  const cell = (sign: string) => {
    const found = cellBySign(form, sign)
    if (!found) throw new Error(`No field is called ${sign}`)
    return found
  }
  return {
    form,
    cell,
    amounts: () => [cell('bzjje').text, cell('bzjbjje').text],
    type: (sign: string, text: string) => {
      cell(sign).enter(text)
      return settle()
    },
  }
}

const contract = { bzjlx: '履约保证金', hetongzongjine: '100000.00', bzjbl: '5', bzjje: '4000.00' }

test("a contract's bond follows its share, and nothing changes under whoever types it", async () => {
  const { form, cell, amounts, type } = await startBond(contract)
  expect(amounts()).toEqual(['5000.00', '5000.00'])
  await type('bzjzjrje', '2000')
  expect(amounts()).toEqual(['5000.00', '3000.00'])
  await type('bzjzjrje', '6000')
  expect(amounts()).toEqual(['5000.00', '0.00'])

  form.typedKey.value = cell('bzjje').key
  await type('bzjje', '7')
  await type('bzjbl', '3')
  expect(amounts()).toEqual(['7', '0.00'])
  form.typedKey.value = undefined
  await settle()
  expect(amounts()).toEqual(['3000.00', '0.00'])

  await type('bzjbl', '0')
  expect(amounts()).toEqual(['0', '0.00'])
})

test('without a contract amount, the typed or stored amount stays', async () => {
  const { amounts, type } = await startBond({ ...contract, hetongzongjine: '' })
  expect(amounts()).toEqual(['4000.00', '4000.00'])
  await type('bzjje', '800')
  await type('bzjbl', '0')
  expect(amounts()).toEqual(['800', '800.00'])
})

test('the bond of a contract whose amount somebody else has taken out stays', async () => {
  const { form, amounts, type } = await startBond({ ...contract, bzjje: '5000.00' })
  await type('shuoming', '已核对')
  const present = { ...contract, hetongzongjine: '', bzjje: '5000.00' }
  form.inside.mergePresent({ config: { table_field: [...bondFields] }, data: { main: present } })
  await settle()
  expect(amounts()[0]).toBe('5000.00')
})

test('a bid bond needs no share, and derives nothing', async () => {
  const { form, cell, amounts, type } = await startBond({ ...contract, bzjlx: '投标保证金' })
  const needs = () => ['bzjbl', 'bzjbjje'].map((sign) => [cell(sign).isHidden, cell(sign).field.isRequired])
  expect([amounts()[0], needs()]).toEqual(['4000.00', Array(2).fill([true, '0'])])
  await type('bzjlx', '')
  expect([amounts()[0], needs()]).toEqual(['5000.00', Array(2).fill([false, 1])])
  expect(form.inside.versions.getChanges().map(({ title }) => title)).toEqual(['保证金类型', '保证金额'])
})

test.each([
  ['投标保证金', ['招标信息', '提供收据', '付款期限', '退保证金时间'], 17],
  ['履约保证金', ['甲方信息', '合同金额', '保证金比例', '本次补交保证金'], 18],
  ['', ['甲方信息'], 18],
])('a bond of the type "%s" is shown with %j', (bzjlx, titles, count) => {
  const rows = bondAsText({ bzjlx, bzjje: 0, bzjbl: '5', yinhangzhanghao: '622202080' })
  const textOf = (sign: string) => rows.find(({ field_sign }) => field_sign === sign)?.value
  expect(rows.map(({ title }) => title)).toEqual(expect.arrayContaining(titles))
  expect([rows.length, textOf('bzjlx'), textOf('bzjje'), textOf('yinhangzhanghao')]).toEqual([
    count,
    bzjlx,
    '',
    '6222 0208 0',
  ])
})
