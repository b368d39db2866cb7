import { direct } from '../bindings'
import type { MsgBatch, MsgMethod, MsgOwner, MsgPageQuery, MsgRecord } from '../types'

/** What the message store asks through the callback layer. */
export const messageRequests = {
  fetchBatch: direct<MsgOwner & { send_time: number }, MsgBatch | null>('get', '/ms/msg/lists'),
  fetchTab: direct<MsgPageQuery, MsgRecord[] | null>('get', '/ms/msg/index'),
  markRead: direct<{ log_id: string; method: MsgMethod }>('mark', '/ms/msg/read'),
  markHandled: direct<{ msg_id: string; method: MsgMethod; status: 2 }>('mark', '/ms/msg/status'),
  markRequestsHandled: direct<{ ids: string[]; status: 2 }, { msg_id: string }[] | null>('mark', '/ms/msg/batch_status'),
  readSystemMessages: direct<{ uid: string }>('mark', '/ms/msg/setAllMessagesRead'),
}
