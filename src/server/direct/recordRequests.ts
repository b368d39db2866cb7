import { direct } from '../bindings'
import type { RecordKey, RecordView } from '../types'

/** What the details page asks through the callback layer. */
export const recordRequests = {
  fetchRecord: direct<RecordKey, RecordView>('ask', '/api/companyApplication/edit', 'showLoading', 'typeRequest'),
}
