export { compressFile } from './compressFile'
export { default as FailedFiles } from './FailedFiles.vue'
export {
  extensionOf,
  groupOf,
  kindFor,
  refusalOfFile,
  tooMany,
  type FileGroup,
  type UploadLimits,
} from './fileKinds'
export { bucketUrl, joinUrl } from './objectKey'
export { ossUploader } from './ossUploader'
export { readIdPhoto } from './readIdPhoto'
export { storeFile } from './storeFile'
export type { LocalUploadResult } from './uploadInParts'
export { default as UploadLayer } from './UploadLayer.vue'
export { useCrop } from './useCrop'
export type { UploadRequest } from './useUploadLayer'
export { holdFailedFiles, useFailedFiles, type FailedUploads } from './useFailedFiles'
export { useUploads } from './useUploads'
