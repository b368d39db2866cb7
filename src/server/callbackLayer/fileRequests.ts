import { callback } from '../bindings'
import type { ConsoleUpload } from '../types'

/** What the upload page for the PC console asks through the callback layer. */
export const fileRequests = {
  saveForConsole: callback<ConsoleUpload, { id: string }>('ask', '/oss/file_out/phone_save', 'showLoading', 'successTip'),
}
