// For tests.
import type { Field, FieldKind, FormField, ListRow } from '@/server'

/** An editable field whose id, sign and title are all `name`. */
export function field<Kind extends FieldKind>(element: Kind, name: string, own: Partial<Field<Kind>> = {}) {
  return { element, id: name, field_sign: name, title: name, status: '1', value: '', ...own } as Field<Kind>
}

export function list(
  name: string,
  header: FormField[],
  rowData: ListRow[],
  own: Partial<Field<'List'>> = {},
) {
  return field('List', name, { listData: { header, rowData }, ...own })
}

export const file = (id: string) => ({ id, title: `文件${id}`, type: 'pdf', url: `flow/${id}.pdf` })

export const HANGZHOU = [
  { name: '浙江省', code: '330000' },
  { name: '杭州市', code: '330100' },
  { name: '余杭区', code: '330110' },
]
