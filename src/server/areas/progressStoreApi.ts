import { get, post } from '../bindings'

/** The log of progress reports. */
export const progressStoreApi = {
  postProjectStoreLog: post('/api/progress/storeLog'),
  getStoreLog: get('/api/progress/getStoreLog', 'loading'),
  postProjectFallbackStore: post('/api/progress/fallbackStore', 'loading', 'restoast'),
}
