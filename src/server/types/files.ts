/** A temporary key to the bucket. */
export interface StsCredentials {
  region: string
  accessKeyId: string
  accessKeySecret: string
  stsToken: string
  bucket: string
}

/** A file in the bucket, of which the server knows nothing yet. */
export interface UploadedFile {
  url: string
  bucket: string
  /** The object's key. */
  name: string
  size: number
}

export interface FileRegistration extends UploadedFile {
  /** For an avatar, feedback or an appeal. */
  no_company?: 1
  etag?: string
  originalName?: string
}

export interface StoredFile {
  id: string
  url: string
}

/** Names the field of a form that is open on a PC. */
export interface ConsoleField {
  company_id: string
  uid: string
  sign: string
  key: string
}

export interface ConsoleUpload extends UploadedFile, ConsoleField {
  file_name: string
}
