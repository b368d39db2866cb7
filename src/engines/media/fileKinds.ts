import type { FileChoice } from '@/device'

const EXTENSIONS = {
  picture: 'JPG GIF JPEG PNG BMP PSD TIF SWF',
  word: 'DOC DOCX WPS ET DPS WPT DOTX',
  excel: 'XLSX XLS CSV EXCEL',
  ppt: 'PPT PPTX PPS PPSX PPA PPAM POT POTX THMX',
  txt: 'TXT',
  pdf: 'PDF',
  compress: 'ZIP RAR 7Z',
  voice: 'APE OGG MIDI RA WMA MP3 WAV CDA FLAC AAC',
  video: 'MP4 MOV AVI FLV WMV MPEG MKV ASF RMVB VOB RM FLASH',
}
export type FileGroup = keyof typeof EXTENSIONS

const GROUPS = Object.keys(EXTENSIONS) as FileGroup[]
const DOCUMENTS: FileGroup[] = ['word', 'excel', 'ppt', 'txt', 'pdf']

const UPLOAD_TYPES = {
  documents: { kind: 'document', groups: DOCUMENTS, refusal: '该组件只能进行文档上传' },
  pictures: { kind: 'picture', groups: ['picture'], refusal: '该组件只能进行图片上传' },
  pic_doc: { kind: 'any', groups: ['picture', ...DOCUMENTS], refusal: '该组件只能进行文档或图片上传' },
  all: {
    kind: 'any',
    groups: GROUPS,
    refusal: '存在不支持的文件格式，该组件只能进行文档、图片、压缩包、音频、视频的上传',
  },
} satisfies Record<string, { kind: FileChoice['kind']; groups: FileGroup[]; refusal: string }>

export interface UploadLimits {
  /** How many more files. */
  count: number
  /** How many in all, for the message. */
  initCount: number
  /** The largest file, in MB. */
  fileSize: number
  uploadType?: keyof typeof UPLOAD_TYPES
}

/** The kind of files that the device's chooser offers. */
export const kindFor = ({ uploadType = 'all' }: UploadLimits) => UPLOAD_TYPES[uploadType].kind

/** With its ".", or empty. */
export function extensionOf(name: string): string {
  return /\.[^.]*$/.exec(name)?.[0] ?? ''
}

/** The group of an extension without its ".". */
export function groupOf(type = ''): FileGroup | undefined {
  return GROUPS.find((group) => EXTENSIONS[group].split(' ').includes(type.toUpperCase()))
}

type Chosen = Pick<File, 'name' | 'size'>

function wrongKind({ name }: Chosen, { uploadType }: UploadLimits): string | undefined {
  if (!uploadType) return undefined
  const { groups, refusal } = UPLOAD_TYPES[uploadType]
  const group = groupOf(extensionOf(name).slice(1))
  return groups.some((accepted) => accepted === group) ? undefined : refusal
}

function tooLarge({ size }: Chosen, { fileSize }: UploadLimits): string | undefined {
  return size > fileSize * 1024 * 1024 ? `单个文件请勿超过${fileSize}MB` : undefined
}

export const tooMany = ({ initCount }: UploadLimits) => `最多只能上传${initCount}个附件`

/** Why one file is refused, where the other chosen files are still taken. */
export function refusalOfFile(file: Chosen, limits: UploadLimits): string | undefined {
  return wrongKind(file, limits) ?? tooLarge(file, limits)
}

/** Why all chosen files are refused, if they are. */
export function refusalOf(files: readonly Chosen[], limits: UploadLimits): string | undefined {
  if (files.length > limits.count) return tooMany(limits)
  const firstOf = (check: typeof tooLarge) => files.map((file) => check(file, limits)).find(Boolean)
  const kind = firstOf(wrongKind)
  return firstOf(tooLarge) ?? (kind && `${kind}！`)
}
