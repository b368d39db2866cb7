import { change, get, write } from '../bindings'
import type { ListPage, PageQuery, ProgressLog, ProgressLogItem, ProgressLogKey } from '../types'

export const progressStoreApi = {
  /** Logs what a progress report has changed. */
  postProjectStoreLog: change<ProgressLogKey & { data: ProgressLogItem[] }>('/api/progress/storeLog'),
  getStoreLog: get<{ detail_id: string } & PageQuery, ListPage<ProgressLog>>('/api/progress/getStoreLog', 'loading'),
  getDeletedLog: get<{ detail_id: string; type: 1 }, ProgressLog[]>('/api/progress/getStoreLog', 'loading'),
  /** Takes back a work's newest report. A second arrival might take back the one before it, too. */
  postProjectFallbackStore: write<ProgressLogKey>('/api/progress/fallbackStore', 'loading', 'restoast'),
}
