import { FIELD_ID } from '../../../../src/engines/forms/model/knownFields.ts'
import {
  approvers,
  dictionary,
  field,
  hidden,
  lines,
  projectFields,
  required,
  single,
  starterFields,
  table,
  yuan,
  type ServedForm,
} from './fields.ts'

const SCRIPT = `
var total = document.querySelector('#indexForm .baoxiaojine')
if (total) {
  var fen = 0
  document.querySelectorAll('#f_feiyong input.jine').forEach(function (amount) {
    fen += Math.round(amount.value * 100)
  })
  total.value = (fen / 100).toFixed(2)
  total.dispatchEvent(new Event('input'))
}
`

export const expenseClaim: ServedForm = {
  app_type: 2,
  condition_field: ['baoxiaojine'],
  table_js: SCRIPT,
  table_field: [
    ...starterFields,
    ...projectFields({}, FIELD_ID.project),
    field('Textbox', 'shiyou', '报销事由', required),
    field('List', 'feiyong', '费用明细', {
      ...required,
      pattern: '1',
      showTitle: { left: 'leixing', right: 'jine' },
      showList: ['f_riqi', FIELD_ID.payee],
      ...table('费用明细表', [
        field('Choice', 'leixing', '费用类型', { ...required, ...dictionary('expense_type'), isOnly: true }),
        field('Data', 'riqi', '发生日期', { dataType: 'date', defaultTime: true }),
        field('Money', 'jine', '金额', { ...required, ...yuan, is_total: '1' }),
        field('Choice', 'duixiang', '付款对象', { id: FIELD_ID.payType, ...single(['供应商', '个人']) }),
        field('Think', 'shoukuanfang', '收款方', {
          id: FIELD_ID.payee,
          target: 'supplier',
          parameters: FIELD_ID.payType,
          relevance: [{ id: FIELD_ID.payee, val: 'name' }],
        }),
        field('Choice', 'kemu', '成本科目', { id: FIELD_ID.costSubject, ...hidden, ...single([]) }),
        field('File', 'piaoju', '票据', { onlyPictures: true, limit: 3 }),
      ]),
    }),
    field('Money', 'baoxiaojine', '报销金额', { ...required, ...yuan, rmb: true }),
    field('Num', 'yinhangzhanghao', '银行账号'),
    field('File', 'zhaopian', '现场照片', { onlyPictures: true }),
  ],
  head: {
    field_main_title: '#fqr# #shiyou#',
    field_url: [{ id: 'zhaopian' }],
    ...lines({ baoxiaojine: '金额', faqirq: '日期' }),
  },
  searchedBy: ['shiyou', 'baoxiaojine', 'faqirq'],
  flow: [
    approvers('expense_finance', '财务审核', { jobs: ['财务经理'] }),
    approvers('expense_head', '总经理审批', { jobs: ['总经理'], from: ['baoxiaojine', 5000] }),
  ],
  approversEdit: ['feiyong', 'baoxiaojine'],
}
