import type { Form } from '@/engines/forms'
import { incomeRequests, type IncomeView } from '@/server'
import { withPicture } from '../photo/takeReading'
import { incomeFields } from './incomeFields'

/** Shows a saved payment in the form. An approval knows it by its step. */
export async function loadIncome(
  form: Form,
  key: Parameters<typeof incomeRequests.fetchIncome>[0],
  { isReadOnly, condition_field }: { isReadOnly: boolean; condition_field?: string[] },
): Promise<IncomeView> {
  const { data } = await incomeRequests.fetchIncome(key)
  const table_field = withPicture(incomeFields, data.data.image_url)
  form.load({ config: { table_field, condition_field }, data: { main: data.data } }, isReadOnly)
  return data
}
