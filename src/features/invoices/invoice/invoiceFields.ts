// The fields of an invoice. The server keeps the record under their `id`s.
import type { Field, FieldKind, FormField, InvoiceKind } from '@/server/types'
// Imported with their extensions, since the local service reads this file too.
import { fixedField, hidden, inYuan, picked, taxRate } from '../fixedField.ts'
import { INVOICE_KINDS } from './invoiceKinds.ts'

const PLAIN = 'no'
/** On the server, two of the fields have no sign, also in the edit log. */
const unsigned = { field_sign: undefined }

const field = <Kind extends FieldKind>(kind: Kind, id: string, title: string, own: Partial<Field<Kind>>) =>
  fixedField(kind, id, title, { field_sign: PLAIN, ...own })

export function invoiceFields(kind: InvoiceKind): FormField[] {
  const { contract } = INVOICE_KINDS[kind]
  const contractIds = contract ? [contract.id, `${contract.id}id`] : []
  const partOfAmount = { ...inYuan, rmb: false, field_sign: kind === 'lw' || kind === 'fb' ? 'shuie' : PLAIN }
  // prettier-ignore
  return [
    field('Textbox', 'project_sn', '项目编号', { ...hidden, fromId: 'source_prj_code' }),
    field('Bringback', 'xiangmumc', '项目名称', {
      ...picked,
      fromId: 'source_prj_name',
      target: 'project_data',
      relevance: [{ id: 'xiangmumc', val: 'xiangmumingcheng' }, { id: 'project_sn', val: 'project_sn' }],
      changeDelRelevance: contractIds,
    }),
    field('Bringback', 'fzr', '负责人', {
      ...picked,
      fromId: 'source_username',
      target: 'user',
      relevance: [{ id: 'fzr', val: 'username' }, { id: 'fzrid', val: 'user_id' }],
    }),
    field('Textbox', 'fzrid', '负责人id', { ...hidden, fromId: 'source_user_id' }),
    ...(contract ? [
      field('Bringback', contract.id, contract.title, {
        ...picked,
        target: contract.source,
        forcedPrjSn: true,
        relevance: [{ id: contract.id, val: 'hetongmingcheng' }, { id: `${contract.id}id`, val: 'hetongbianhao' }],
      }),
    ] : []),
    field('Photograph', 'fapaiohaoma', '发票号码', { prompt: '请输入', url: '', isDigits: true }),
    field('Data', 'kaipiaoriqi', '开票日期', { ...picked, dataType: 'date', defaultTime: false }),
    field('Money', 'jine', '发票金额', { ...inYuan, rmb: false, prompt: '请输入发票金额' }),
    field('Textbox', 'fapiaodaima', '发票代码', { prompt: '请输入发票代码' }),
    field('Num', 'shuilv', '税率', { ...taxRate, field_sign: 'shuilv' }),
    field('Money', 'shuiqianjine', '不含税金额', partOfAmount),
    field('Money', 'shuie', '税额', partOfAmount),
    field('Textbox', 'goumaifangmc', '购买方名称', {}),
    field('Textbox', 'goumaifangshuihao', '购买方纳税人识别码', unsigned),
    field('Textbox', 'xiaoshoufangmc', '销售方名称', {}),
    field('Textbox', 'xiaoshoufangshuihao', '销售纳税人识别码', unsigned),
    field('Describe', 'beizhu', '备注', { isRequired: '0', maxNum: '300' }),
    ...(contract ? [field('Textbox', `${contract.id}id`, `${contract.title}id`, hidden)] : []),
  ]
}
