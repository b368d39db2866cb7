import type { FormField, ListRow } from '@/server'

/** A shipment that is to be taken into stock: its rows, and its supply record. */
export interface StorageData {
  list?: ListRow[]
  from?: ListRow
}

function stockRow({
  shuliang,
  jine,
  company_id,
  create_time,
  delstatus,
  id,
  m_id,
  update_time,
  ...row
}: ListRow): ListRow {
  return { ...row, rukushuliang: shuliang, rukujine: jine, pk_id: '' }
}

/** What a new record starts with, by `field_sign`. */
export function supplyPrefill(fields: readonly FormField[], { list = [], from = {} }: StorageData): ListRow {
  // The new record has its own user and date. The order's date would count the shipment for a wrong month.
  const { fqr, faqirq, ...known } = from
  function valueOf({ element, field_sign }: FormField): unknown {
    if (element === 'List') return list.map(stockRow)
    return known[field_sign] || (field_sign === 'source_prj_name' ? known.project_name : undefined)
  }
  return Object.fromEntries(fields.map((field) => [field.field_sign, valueOf(field)]))
}
