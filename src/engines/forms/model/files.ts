import { filesOf, type UploadLimits } from '@/engines/media'
import { isOn } from '@/lib'
import type { Field, FormField } from '@/server'
import { isSet } from './values'

const DEFAULT_LIMIT = 10

/** What else a field takes if it has `held` files already. */
export function limitsOf(field: Field<'File'>, held: number): UploadLimits {
  const [pictures, documents] = [isSet(field.onlyPictures), isSet(field.onlyDocuments)]
  const withPictures = documents ? 'pic_doc' : 'pictures'
  const withoutPictures = documents ? 'documents' : 'all'
  const initCount = Number(field.limit) || DEFAULT_LIMIT
  const fileSize = Number(field.fileSize) || DEFAULT_LIMIT
  return {
    count: initCount - held,
    initCount,
    fileSize,
    uploadType: pictures ? withPictures : withoutPictures,
  }
}

function fileIdsOf(fields: readonly FormField[], counts: (field: FormField) => boolean): string[] {
  const isCounted = (field: FormField) => field.element === 'File' && counts(field)
  const values = fields.flatMap((field) => {
    if (field.element !== 'List') return isCounted(field) ? [field.value] : []
    const { header, rowData } = field.listData
    return header.filter(isCounted).flatMap(({ field_sign }) => rowData.map((row) => row[field_sign]))
  })
  return values.flatMap(filesOf).map(({ id }) => id)
}

export const heldFileIds = (fields: readonly FormField[]) => fileIdsOf(fields, () => true)

/** The files that this user may delete for good. Where a picker fills a field, its files may belong to another record. */
export function ownFileIds(fields: readonly FormField[]): string[] {
  const all = fields.flatMap((field) => (field.element === 'List' ? field.listData.header : [field]))
  const rules = all.flatMap((field) => ('relevance' in field ? (field.relevance ?? []) : []))
  const isFilled = ({ id, field_sign, relevanceId }: FormField) =>
    Boolean(relevanceId) || rules.some((rule) => rule.id === id || [rule.id, rule.val].includes(field_sign))
  return fileIdsOf(
    fields.filter(({ status }) => isOn(status)),
    (field) => !isFilled(field),
  )
}
