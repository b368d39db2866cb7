import { textOf } from '@/lib'
import { companyApplicationApi, isRefusal, isUnshownFailure, type Field } from '@/server'
import { refuse } from '@/shell'
import { popup, useCaller } from '@/store'
import type { Cell } from '../model/cell'
import { isSet } from '../model/values'
import type { FormInside } from '../useForm'

const TEST_DELAY = 300

/** Gives what a text field does when it is left: it asks the server whether another record holds its value. */
export function useUniqueTest(form: FormInside) {
  const caller = useCaller()

  async function test(cell: Cell): Promise<boolean> {
    const { field, text: field_value } = cell
    const { company_id } = caller
    const query = { ca_id: form.getApplicationId(), company_id, field_sign: field.field_sign, field_value }
    try {
      await companyApplicationApi.api_companyApplication_verify({ ...query, id: '' }, { noErrTip: true })
      return true
    } catch (error) {
      if (!isUnshownFailure(error)) throw error
      // A text that was typed meanwhile gets a test of its own.
      if (cell.text !== field_value || !form.isOpen()) return true
      if (isRefusal(error)) cell.enter('')
      if (error.msg === '已存在') refuse(`"${field.title}"已存在请重新输入！`)
      else void popup.openFailure({ title: '错误！', content: error.message })
      return false
    } finally {
      form.options.cusBlur?.(field)
    }
  }

  return (cell: Cell<Field<'Textbox'>>): void => {
    if (cell.place) return
    const key = `unique ${cell.key}`
    const isAsLoaded = () =>
      form.versions.getLoaded().some(({ id, value }) => id === cell.field.id && textOf(value) === cell.text)
    const needsTest = () => isSet(cell.field.isVerify) && cell.text !== '' && !isAsLoaded()
    form.work.cancel(key)
    if (needsTest()) form.work.later(key, TEST_DELAY, () => !needsTest() || test(cell))
    else form.options.cusBlur?.(cell.field)
  }
}
