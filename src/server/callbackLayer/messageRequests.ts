import { callback } from '../bindings'
import type { MsgBatch, MsgMethod, MsgOwner, MsgPageQuery, MsgRecord } from '../types'

export const messageRequests = {
  fetchBatch: callback<MsgOwner & { send_time: number }, MsgBatch | null>('get', '/ms/msg/lists'),
  fetchTab: callback<MsgPageQuery, MsgRecord[]>('get', '/ms/msg/index'),
  markRead: callback<{ log_id: string; method: MsgMethod }>('ask', '/ms/msg/read'),
  markHandled: callback<{ msg_id: string; method: MsgMethod; status: 2 }>('ask', '/ms/msg/status'),
  markRequestsHandled: callback<{ ids: string[]; status: 2 }, { msg_id: string }[]>('ask', '/ms/msg/batch_status'),
  readSystemMessages: callback<{ uid: string }>('ask', '/ms/msg/setAllMessagesRead'),
}
