import { direct } from '../bindings'
import type { MsgBatch, MsgMethod, MsgOwner, MsgPageQuery, MsgRecord } from '../types'

/** What the message store asks through the callback layer. */
export const messageRequests = {
  fetchBatch: direct<MsgOwner & { send_time: number }, MsgBatch | null>('GET', '/ms/msg/lists', 'showLoading'),
  fetchTab: direct<MsgPageQuery, MsgRecord[] | null>('GET', '/ms/msg/index'),
  markRead: direct<{ log_id: string; method: MsgMethod }>('POST', '/ms/msg/read', 'showLoading'),
  markHandled: direct<{ msg_id: string; method: MsgMethod; status: 2 }>('POST', '/ms/msg/status', 'showLoading'),
  markRequestsHandled: direct<{ ids: string[]; status: 2 }, { msg_id: string }[] | null>('POST', '/ms/msg/batch_status'),
  readSystemMessages: direct<{ uid: string }>('POST', '/ms/msg/setAllMessagesRead'),
}
