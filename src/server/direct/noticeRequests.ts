import { direct, directWrite, shown } from '../bindings'
import type { ListPage, NoticeQuery, NoticeRecord, NoticeSave } from '../types'
import type { Upload } from '../sendRequest'

/** A company's notices. */
export const noticeRequests = {
  fetchNotices: shown(direct<NoticeQuery, ListPage<NoticeRecord>>('ask', '/application/notice/list', 'showLoading')),
  fetchNotice: direct<{ id: string }, NoticeRecord>('ask', '/application/notice/info', 'showLoading'),
  saveNotice: directWrite<NoticeSave>('/application/notice/save', 'showLoading', 'successTip'),
  deleteNotice: directWrite<{ id: string }>('/application/notice/del', 'showLoading', 'successTip'),
  /** A picture for a text. Its `url` goes on from the address of the main server. */
  uploadPicture: direct<Upload, { url?: string }>('mark', '/api/upload/file', 'typeRequest', 'isFile'),
}
