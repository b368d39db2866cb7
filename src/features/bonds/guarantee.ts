// The records of the guarantee application, and what their form does by itself.
import { amountOf, cellBySign, exactNumber, type Form, type FormOptions } from '@/engines/forms'
import { builtInRecords, listFieldsOf } from '@/engines/records'
import { guaranteeHandleApi, recordRequests, type FormField } from '@/server'
import { guaranteeFields } from './guaranteeFields'

const PROJECT_FIELD = 'wG0mW9eN9zP'
const FEE_SUMMARY = 'nR1hL2wB7uM'
const AMOUNTS = ['baozhengjinjine', 'shouxufeijine']
const FEES = ['baozhengjinbili', 'shouxufeibili', 'qishu', ...AMOUNTS]
/** What a guarantee request has brought, and another project does not share. */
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
  const amountIn = (sign: string) => amountOf(cell(sign)?.value)
  /** The form that was last looked at, and its two amounts. */
  let seen: { fields: readonly FormField[]; amounts: string } | undefined

  /** A total that was stored or typed stands until one of its two amounts changes. */
  function followFees(): void {
    const { fields, typedKey } = getForm()
    if (AMOUNTS.some((sign) => cell(sign)?.key === typedKey.value)) return
    const [deposit, fee] = [amountIn('baozhengjinjine'), amountIn('shouxufeijine')]
    const amounts = `${deposit.toFixed()} ${fee.toFixed()}`
    if (seen?.fields === fields.value && seen.amounts !== amounts)
      cell('zhifujine')?.write(exactNumber(deposit.plus(fee)))
    seen = { fields: fields.value, amounts }
  }

  /** A fee that was typed by hand stays until what it is made of changes. */
  function handleCusBlur({ field_sign }: FormField, isChanged?: boolean): void {
    const isDeposit = field_sign === 'baozhengjinbili'
    if (!isDeposit && field_sign !== 'shouxufeibili' && field_sign !== 'qishu') return
    const fee = cell(isDeposit ? 'baozhengjinjine' : 'shouxufeijine')
    if (!isChanged && !amountOf(fee?.value).eq(0)) return
    const percent = isDeposit ? amountIn(field_sign) : amountIn('shouxufeibili').times(amountIn('qishu'))
    fee?.write(exactNumber(percent.times(amountIn('baohanjine')).div(100)))
  }

  return {
    script: 'handsOn',
    derive: followFees,
    cusBlur: handleCusBlur,
    unfold: ({ field_sign }) => FEES.includes(field_sign) && editExpense(getForm().fields.value),
  }
}

/** In a new form, a project that has been picked begins the request anew. */
export function useNewGuaranteeRules(getForm: () => Form): FormOptions {
  function bringbackChange({ id }: { id: string }): void {
    if (id !== PROJECT_FIELD) return
    for (const sign of OF_REQUEST) cellBySign(getForm(), sign)?.empty()
    cellBySign(getForm(), 'zhifujine')?.write(0)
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
  fetchRecord: (key, isQuiet) => recordRequests.fetchGuarantee(key, { inBackground: isQuiet }),
  save: guaranteeHandleApi.api_submit_form,
  fetchList: (query) => guaranteeHandleApi.api_get_list({ ...query, page_size: 10 }),
  listFields: () => listFields,
  remove: (ids, owner) => recordRequests.removeGuarantees({ ...owner, ids: ids.join() }),
})
