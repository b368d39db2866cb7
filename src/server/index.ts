export { apiRequest, type CallerOptions } from './apiRequest'
export * from './areas'
export { accountRequests } from './direct/accountRequests'
export { attendRequests } from './direct/attendRequests'
export { attendSettingRequests } from './direct/attendSettingRequests'
export { fileRequests } from './direct/fileRequests'
export { incomeRequests } from './direct/incomeRequests'
export { invoiceRequests } from './direct/invoiceRequests'
export { messageRequests } from './direct/messageRequests'
export { noticeRequests } from './direct/noticeRequests'
export { monitoringRequests } from './direct/monitoringRequests'
export { outsiderRequests } from './direct/outsiderRequests'
export { recordRequests } from './direct/recordRequests'
export { repairRequests } from './direct/repairRequests'
export { reportRequests } from './direct/reportRequests'
export { fetchStsCredentials } from './direct/stsCredentials'
export { renewToken } from './direct/renewToken'
export type { Arrival } from './arrival'
export {
  isGone,
  isHandledFailure,
  isPerhapsDone,
  isRefusal,
  isRightMissing,
  isUnshownFailure,
} from './failure'
export { reportUnhandled, RequestFailure } from './failure'
export { inBackground } from './inBackground'
export { connectServer } from './ports'
export type * from './types'
export { requestFn } from './requestFn'
