import { callback } from '../bindings'
import type { ListPage, NoticeQuery, NoticeRecord, NoticeSave } from '../types'
import type { Upload } from '../sendRequest'

export const noticeRequests = {
  fetchNotices: callback<NoticeQuery, ListPage<NoticeRecord>>('ask', '/application/notice/list', 'showLoading'),
  fetchNotice: callback<{ id: string }, NoticeRecord>('ask', '/application/notice/info', 'showLoading'),
  saveNotice: callback<NoticeSave>('write', '/application/notice/save', 'showLoading', 'successTip'),
  deleteNotice: callback<{ id: string }>('change', '/application/notice/del', 'showLoading', 'successTip'),
  /** Stores a picture for the text of a notice. The `url` in the answer is relative to the main server. */
  uploadPicture: callback<Upload, { url?: string }>('ask', '/api/upload/file', 'typeRequest', 'isFile'),
}
