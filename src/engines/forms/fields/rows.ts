// How the user adds an empty row to a table, and removes a row. Cards are added on a page of their own (`ListCards.vue`).
import { nextTick } from 'vue'
import type { Field, ListRow } from '@/server'
import { keyOf, touch } from '../model/cell'
import { blankRow, takeOutRow } from '../model/tables'
import type { FormInside } from '../useForm'

/** Adds an empty row and brings it into sight, since there may be no room for it below the button that was tapped. */
export async function addRow(form: FormInside, list: Field<'List'>): Promise<void> {
  const row = blankRow(list.listData)
  list.listData.rowData.push(row)
  form.script.announce(list)
  form.keysToDraw.value = [keyOf(row)]
  await nextTick()
  form.host.value?.find(keyOf(row))?.scrollIntoView({ block: 'nearest' })
}

export function removeRow(form: FormInside, list: Field<'List'>, row: ListRow): void {
  touch(list)
  takeOutRow(list, row)
  form.script.announce(list)
}
