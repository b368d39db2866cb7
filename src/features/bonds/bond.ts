// The records of the bond application, and what their form does by itself.
import { cellBySign, type Form, type FormOptions } from '@/engines/forms'
import { builtInRecords, listFieldsOf } from '@/engines/records'
import { amountOf, bankAccountFormatting, isOn, textOf, toFixedCopy } from '@/lib'
import { budgetBondApi, companyApplicationApi, recordRequests, type FormField } from '@/server'
import { bondFields } from './bondFields'

const BID_BOND = '投标保证金'

type Layout = Partial<
  Record<string, Partial<Pick<FormField, 'title' | 'isHidden' | 'isRequired' | 'customClass'>>>
>

const [shown, hidden] = [{ isHidden: false }, { isHidden: true }]

/** By `field_sign`: what differs between a bond for a bid and those for a contract. */
const BID_LAYOUT: Layout = {
  hetongzongjine: hidden,
  zhaobiaoxinxi: { title: '招标信息' },
  jianshedanwei: { title: '建设/招标单位' },
  kaihumingcheng: { title: '开户名称' },
  sftgsj: { customClass: '' },
  bzjbl: { ...hidden, isRequired: '0' },
  bzjzjrje: hidden,
  bzjbjje: { ...hidden, isRequired: '0' },
  fukuanqixian: shown,
  thbzjsj: shown,
}
const CONTRACT_LAYOUT: Layout = {
  hetongzongjine: shown,
  zhaobiaoxinxi: { title: '甲方信息' },
  jianshedanwei: { title: '建设单位' },
  kaihumingcheng: { title: '收款单位' },
  // A switch is hidden by its class only.
  sftgsj: { customClass: 'hide' },
  bzjbl: { ...shown, isRequired: 1 },
  bzjzjrje: shown,
  bzjbjje: { ...shown, isRequired: 1 },
  fukuanqixian: hidden,
  thbzjsj: hidden,
}

/** Shows what belongs to the bond's type. */
function layOutBond(fields: readonly FormField[], type: unknown): void {
  const layout = type === BID_BOND ? BID_LAYOUT : CONTRACT_LAYOUT
  for (const field of fields) Object.assign(field, layout[field.field_sign])
}

function useBondRules(getForm: () => Form): FormOptions {
  /** The last amount that was computed from the contract and was not 0, and the keys of the fields involved. */
  let share: { due: string; keys: string } | undefined

  function computeAmounts(form: Form): void {
    const cell = (sign: string) => cellBySign(form, sign)
    const amountIn = (sign: string) => amountOf(cell(sign)?.value)
    const amount = cell('bzjje')
    if (amount && form.typedKey.value !== amount.key) {
      const keys = ['hetongzongjine', 'bzjbl', 'bzjje'].map((sign) => cell(sign)?.key).join()
      const due = toFixedCopy(amountIn('hetongzongjine').times(amountIn('bzjbl')).div(100))
      if (due !== '0.00') amount.compute(due)
      // Nothing to compute any more: an amount that was computed becomes 0, one that was typed or stored stays.
      else if (amount.text === share?.due && keys === share.keys) amount.compute('0')
      share = due === '0.00' ? undefined : { due, keys }
    }
    const missing = amountIn('bzjje').minus(amountIn('bzjzjrje'))
    cell('bzjbjje')?.compute(missing.gt(0) ? toFixedCopy(missing) : '0.00')
  }

  function afterChange(): void {
    const form = getForm()
    const type = cellBySign(form, 'bzjlx')?.value
    layOutBond(form.fields.value, type)
    // Some sources bring the account number in groups of digits.
    const account = cellBySign(form, 'yinhangzhanghao')
    if (account && /\s/.test(account.text)) account.compute(account.text.replace(/\s/g, ''))
    if (type !== BID_BOND) computeAmounts(form)
  }

  return { script: 'runsInRowEditors', afterChange }
}

/** The server wants the day of registration as the form's own `Data` field, not as a `Date` criterion. */
const ownListFields = {
  ...listFieldsOf(bondFields),
  dengjiriqi: bondFields.find(({ field_sign }) => field_sign === 'dengjiriqi'),
}

export const bond = {
  ...builtInRecords({
    fields: bondFields,
    useRules: useBondRules,
    fetchRecord: (key) => companyApplicationApi.api_deposit_detail('id' in key ? { id: key.id } : key),
    save: budgetBondApi.api_bond_save,
    fetchList: budgetBondApi.api_getbondlist,
    listFields: (served = ownListFields) => served,
    remove: (ids) => recordRequests.removeBonds({ ids: ids.join() }),
  }),
  sendsEveryFlow: true,
}

/** A stored bond as fields to be read only, without those that its type hides. */
export function bondAsText(main: Record<string, unknown>): FormField[] {
  const fields = structuredClone([...bondFields])
  layOutBond(fields, main.bzjlx)
  return fields
    .filter(({ isHidden, customClass }) => !isHidden && customClass !== 'hide')
    .map(({ element, id, field_sign, title, isAmount, suffix }) => {
      const value = main[field_sign] || ''
      const row = { id, field_sign, title, isAmount, suffix, status: 0 }
      if (element === 'Caption') return { ...row, element }
      if (element === 'Switch') return { ...row, element, value: isOn(main[field_sign]) }
      const text = field_sign === 'yinhangzhanghao' ? bankAccountFormatting(textOf(value)) : textOf(value)
      return { ...row, element: 'Textbox', value: text }
    })
}
