// The fields of an invoice that lies in a pool.
import type { FormField } from '@/server/types'
// Imported with its extension, since the local service reads this file too.
import { fixedField as field, inYuan, picked, taxRate } from '../fixedField.ts'

export const DAY_FIELD = 'ticket_date_format'

// prettier-ignore
export const poolFields: readonly FormField[] = [
  field('Photograph', 'number', '发票号码', { prompt: '请输入', url: '', isDigits: true }),
  field('Data', DAY_FIELD, '开票日期', { ...picked, dataType: 'date', defaultTime: false }),
  field('Money', 'total', '发票金额', inYuan),
  field('Textbox', 'code', '发票代码', { prompt: '请输入发票代码' }),
  field('Num', 'shuilv', '税率', taxRate),
  field('Money', 'pretax_amount', '不含税金额', inYuan),
  field('Money', 'tax', '税额', inYuan),
  field('Textbox', 'buyer', '购买方名称'),
  field('Textbox', 'buyer_tax_id', '购买方纳税人识别码'),
  field('Textbox', 'seller', '销售方名称'),
  field('Textbox', 'seller_tax_id', '销售纳税人识别码'),
]
