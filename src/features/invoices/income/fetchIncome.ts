import type { LoadedRecord } from '@/engines/forms'
import { incomeRequests, type IncomeView } from '@/server'
import { withPicture } from '../photo/takeReading'
import { incomeFields } from './incomeFields'

/** A saved income as the server sends it, and as a record for the form. An approval asks by the step, not by the id. */
export async function fetchIncome(
  key: Parameters<typeof incomeRequests.fetchIncome>[0],
): Promise<{ view: IncomeView; record: LoadedRecord }> {
  const { data: view } = await incomeRequests.fetchIncome(key)
  const table_field = withPicture(incomeFields, view.data.image_url)
  return { view, record: { config: { table_field }, data: { main: view.data } } }
}
