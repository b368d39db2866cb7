export { compressFile } from './compressFile'
export { default as FailedFiles } from './FailedFiles.vue'
export { default as FileIcon } from './FileIcon.vue'
export {
  extensionOf,
  groupOf,
  kindFor,
  refusalOfFile,
  tooMany,
  type FileGroup,
  type UploadLimits,
} from './fileKinds'
export { downloadFile, viewDocument } from './openFile'
export { ossUploader } from './ossUploader'
export { readIdPhoto } from './readIdPhoto'
export { storeFile } from './storeFile'
export { fileAddress, fileName, filesOf, shownPictures } from './storedFiles'
export type { LocalUploadResult } from './uploadInParts'
export { default as UploadLayer } from './UploadLayer.vue'
export { useCrop } from './useCrop'
export type { UploadRequest } from './useUploadLayer'
export { holdFailedFiles, useFailedFiles, type FailedUploads } from './useFailedFiles'
export { useUploads } from './useUploads'
