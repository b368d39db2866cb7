import { get, write } from '../bindings'

/** The log of progress reports. */
export const progressStoreApi = {
  postProjectStoreLog: write('/api/progress/storeLog'),
  getStoreLog: get('/api/progress/getStoreLog', 'loading'),
  postProjectFallbackStore: write('/api/progress/fallbackStore', 'loading', 'restoast'),
}
