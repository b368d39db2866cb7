import { direct } from '../bindings'
import type { RecordView } from '../types'

/** What the details page asks through the callback layer. */
export const recordRequests = {
  fetchRecord: direct<{ uid: string; ca_id: string; id: string }, RecordView>('POST', '/api/companyApplication/edit', 'showLoading', 'typeRequest'),
}
