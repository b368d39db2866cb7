// The table of ordered materials, and how a supplier's row editor gets it.
import { textOf } from '@/lib'
import type { Field, FormField, ListRow } from '@/server'

const TABLE_SIGN = 'child_ghxd_gonghuoqingdan'
const PICKER_SIGN = 'xuanzecailiao'
const SUMMARY_TITLES = ['品牌', '规格型号', '数量', '单价', '材料名称']

const PICKED_BY_MEMBERS = ['Think', 'Bringback', 'Association', 'Affiliated']
const UPLOADED_BY_MEMBERS = ['File', 'Photograph', 'Img']

export type Materials = Field<'List'>

export function materialsIn(fields: readonly FormField[]): Materials | undefined {
  return fields.find(
    (field): field is Materials => field.element === 'List' && field.field_sign === TABLE_SIGN,
  )
}

/** A supplier has no account. A column that asks the server as a member would open the login page, and lose all rows. */
function withoutSignIn(column: FormField): FormField {
  const quiet = { ...column, fromId: undefined, isVerify: false }
  if (PICKED_BY_MEMBERS.includes(column.element)) return { ...quiet, element: 'Textbox' } as FormField
  if (UPLOADED_BY_MEMBERS.includes(column.element)) return { ...quiet, status: '0', isRequired: '0' }
  return quiet
}

/** The table for the row editor: a picker, which takes over one of the `offered` rows, and the columns. */
export function editedTable(materials: Materials, offered: ListRow[]): Materials {
  const { header } = materials.listData
  const columns = header.filter(({ field_sign }) => field_sign !== PICKER_SIGN).map(withoutSignIn)
  const picker: Field<'Affiliated'> = {
    element: 'Affiliated',
    field_sign: PICKER_SIGN,
    id: 'nDUXP3hGgrP',
    title: '选择材料',
    prompt: '请选择...',
    status: '1',
    link_table: 'child_clht_caigoumingxi',
    isH5Supply: true,
    relevance: columns.map(({ id, field_sign, title }) => ({ id, val: field_sign, tit: title })),
    h5option: { information: offered },
  }
  return { ...materials, listData: { ...materials.listData, header: [picker, ...columns] } }
}

/** Turns a row of the editor into one that can be sent. */
export function composedRow({ pk_id, xuanzecailiao, ...row }: ListRow, company_id: string): ListRow {
  return { ...row, id: '', company_id }
}

export function cardOfRow({ listData, showTitle }: Materials, row: ListRow) {
  const shown = listData.header.filter(({ title }) => SUMMARY_TITLES.includes(title))
  return {
    title: textOf(row[showTitle?.left ?? '']),
    amount: textOf(row[showTitle?.right ?? '']),
    summary: shown.map(({ title, field_sign }) => `${title}：${textOf(row[field_sign])}; `).join(''),
  }
}

/** All that is known of a row, under the value of its first column. */
export function detailsOfRow({ listData }: Materials, row: ListRow) {
  const [first, ...others] = listData.header.filter(({ field_sign }) => field_sign !== PICKER_SIGN)
  return {
    title: textOf(row[first?.field_sign ?? '']),
    facts: Object.fromEntries(others.map(({ title, field_sign }) => [`${title}：`, textOf(row[field_sign])])),
  }
}
