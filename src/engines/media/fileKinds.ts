const EXTENSIONS = {
  picture: 'JPG GIF JPEG PNG BMP PSD TIF SWF',
  document:
    'DOC DOCX WPS ET DPS WPT DOTX XLSX XLS CSV EXCEL PPT PPTX PPS PPSX PPA PPAM POT POTX THMX TXT PDF',
  archive: 'ZIP RAR 7Z',
  audio: 'APE OGG MIDI RA WMA MP3 WAV CDA FLAC AAC',
  video: 'MP4 MOV AVI FLV WMV MPEG MKV ASF RMVB VOB RM FLASH',
}
type FileGroup = keyof typeof EXTENSIONS

const UPLOAD_TYPES = {
  documents: { groups: ['document'], refusal: '该组件只能进行文档上传！' },
  pictures: { groups: ['picture'], refusal: '该组件只能进行图片上传！' },
  pic_doc: { groups: ['picture', 'document'], refusal: '该组件只能进行文档或图片上传！' },
  all: {
    groups: ['picture', 'document', 'archive', 'audio', 'video'],
    refusal: '存在不支持的文件格式，该组件只能进行文档、图片、压缩包、音频、视频的上传！',
  },
} satisfies Record<string, { groups: FileGroup[]; refusal: string }>

/** What a field takes. */
export interface UploadLimits {
  /** How many more files. */
  count: number
  /** How many in all, for the message. */
  initCount: number
  /** The largest file, in MB. */
  fileSize: number
  uploadType?: keyof typeof UPLOAD_TYPES
}

/** With its ".", or empty. */
export function extensionOf(name: string): string {
  return /\.[^.]*$/.exec(name)?.[0] ?? ''
}

/** Why a choice of files is not taken, if it is not. */
export function refusalOf(
  files: readonly Pick<File, 'name' | 'size'>[],
  limits: UploadLimits,
): string | undefined {
  const { count, initCount, fileSize, uploadType } = limits
  if (files.length > count) return `最多只能上传${initCount}个附件`
  if (files.some(({ size }) => size > fileSize * 1024 * 1024)) return `单个文件请勿超过${fileSize}MB`
  if (!uploadType) return undefined

  const { groups, refusal } = UPLOAD_TYPES[uploadType]
  const accepted = groups.flatMap((group) => EXTENSIONS[group].split(' '))
  return files.every(({ name }) => accepted.includes(extensionOf(name).slice(1).toUpperCase()))
    ? undefined
    : refusal
}
