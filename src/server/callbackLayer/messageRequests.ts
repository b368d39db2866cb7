import { callbackRequest } from '../bindings'
import type { MsgBatch, MsgMethod, MsgOwner, MsgPageQuery, MsgRecord } from '../types'

export const messageRequests = {
  fetchBatch: callbackRequest<MsgOwner & { send_time: number }, MsgBatch | null>('get', '/ms/msg/lists'),
  fetchTab: callbackRequest<MsgPageQuery, MsgRecord[] | null>('get', '/ms/msg/index'),
  markRead: callbackRequest<{ log_id: string; method: MsgMethod }>('repeatableWrite', '/ms/msg/read'),
  markHandled: callbackRequest<{ msg_id: string; method: MsgMethod; status: 2 }>('repeatableWrite', '/ms/msg/status'),
  markRequestsHandled: callbackRequest<{ ids: string[]; status: 2 }, { msg_id: string }[] | null>('repeatableWrite', '/ms/msg/batch_status'),
  readSystemMessages: callbackRequest<{ uid: string }>('repeatableWrite', '/ms/msg/setAllMessagesRead'),
}
