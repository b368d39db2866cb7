// The records of the guarantee application, and what their form does by itself.
import { cellBySign, type Form, type FormOptions } from '@/engines/forms'
import { builtInRecords, listFieldsOf } from '@/engines/records'
import { amountOf, exactNumber, sumOfAmounts } from '@/lib'
import { guaranteeHandleApi, recordRequests, type FormField } from '@/server'
import { guaranteeFields } from './guaranteeFields'

const PROJECT_FIELD = 'wG0mW9eN9zP'
const FEE_SUMMARY = 'nR1hL2wB7uM'
const AMOUNTS = ['baozhengjinjine', 'shouxufeijine'] as const
/** What each amount is computed from: the product of these fields, in percent of the guarantee's amount. */
const FACTORS = { baozhengjinjine: ['baozhengjinbili'], shouxufeijine: ['shouxufeibili', 'qishu'] }
const FEES: string[] = [...Object.values(FACTORS).flat(), ...AMOUNTS]

type Fields = readonly FormField[]

const valuesIn = (fields: Fields, signs: readonly string[]) =>
  signs.map((sign) => fields.find(({ field_sign }) => field_sign === sign)?.value)

const productOf = (amount: (typeof AMOUNTS)[number]) => (fields: Fields) => {
  const factors = valuesIn(fields, [...FACTORS[amount], 'baohanjine']).map(amountOf)
  return exactNumber(factors.reduce((product, factor) => product.times(factor)).div(100))
}

const FORMULAS = {
  baozhengjinjine: productOf('baozhengjinjine'),
  shouxufeijine: productOf('shouxufeijine'),
  zhifujine: (fields: Fields) => sumOfAmounts(valuesIn(fields, AMOUNTS)),
}

/** The fields that a guarantee request fills in. They do not apply to another project. */
const OF_REQUEST = [
  ...FEES,
  'baohanleixing',
  'bhsq_sn',
  'bhsq_id',
  'youxiaoqixian',
  'zhidingbanliyinxing',
  'biaozhungeshi',
]

/** Shows the inputs of the fees in place of their summary. */
export function editExpense(fields: readonly FormField[]): void {
  for (const field of fields) {
    if (field.id === FEE_SUMMARY) field.isHidden = true
    if (FEES.includes(field.field_sign)) field.isHidden = false
  }
}

function useFeeRules(getForm: () => Form): FormOptions {
  const cell = (sign: string) => cellBySign(getForm(), sign)
  const compute = (sign: keyof typeof FORMULAS) => cell(sign)?.compute(FORMULAS[sign](getForm().fields.value))
  /** The two amounts and the keys of their fields, as `addUpIfChanged` last saw them. */
  let seen = { keys: '', amounts: '' }

  /** A total that was stored or typed stands until one of its two amounts changes. */
  function addUpIfChanged(): void {
    const { typedKey } = getForm()
    const keys = AMOUNTS.map((sign) => cell(sign)?.key)
    if (keys.includes(typedKey.value)) return
    const now = {
      keys: keys.join(),
      amounts: AMOUNTS.map((sign) => amountOf(cell(sign)?.value).toFixed()).join(),
    }
    // With new keys, the fields were loaded or taken over from somebody else, and came with their total.
    if (seen.keys === now.keys && seen.amounts !== now.amounts) compute('zhifujine')
    seen = now
  }

  /** An amount that was typed by hand stays until one of its factors changes. */
  function handleCusBlur({ field_sign }: FormField, isChanged?: boolean): void {
    const amount = AMOUNTS.find((sign) => FACTORS[sign].includes(field_sign))
    if (amount && (isChanged || amountOf(cell(amount)?.value).eq(0))) compute(amount)
  }

  return {
    script: 'runsInRowEditors',
    afterChange: addUpIfChanged,
    formulas: FORMULAS,
    cusBlur: handleCusBlur,
    unfold: ({ field_sign }) => FEES.includes(field_sign) && editExpense(getForm().fields.value),
  }
}

/** In a new form, picking a project empties the fields of the last guarantee request. */
export function useNewGuaranteeRules(getForm: () => Form): FormOptions {
  function bringbackChange({ id }: { id: string }): void {
    if (id !== PROJECT_FIELD) return
    for (const sign of OF_REQUEST) cellBySign(getForm(), sign)?.empty()
    cellBySign(getForm(), 'zhifujine')?.compute(0)
  }
  return { ...useFeeRules(getForm), bringbackChange }
}

const SEARCHED = [
  'xiangmumingcheng',
  'baohanleixing',
  'baohanmingcheng',
  'baohanbianhao',
  'kailiriqi',
  'jiezhiriqi',
]

const listFields = listFieldsOf(
  guaranteeFields.filter(({ field_sign }) => SEARCHED.includes(field_sign)),
  { showsOpenEnd: true },
)

export const guarantee = builtInRecords({
  fields: guaranteeFields,
  useRules: useFeeRules,
  fetchRecord: recordRequests.fetchGuarantee,
  save: guaranteeHandleApi.api_submit_form,
  fetchList: (query) => guaranteeHandleApi.api_get_list({ ...query, page_size: 10 }),
  listFields: () => listFields,
  remove: (ids, owner) => recordRequests.removeGuarantees({ ...owner, ids: ids.join() }),
})
