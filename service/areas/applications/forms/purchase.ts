import {
  approvers,
  dictionary,
  field,
  fills,
  lines,
  projectFields,
  readers,
  readOnly,
  required,
  starterFields,
  table,
  yuan,
  type ServedForm,
} from './fields.ts'

/** Written as a form's designer would: against the page's elements, on whichever page it finds itself. */
const SCRIPT = `
function fen(input) {
  return Math.round((parseFloat(input.value) || 0) * 100)
}
function put(input, value) {
  if (!input || input.value === value) return
  input.value = value
  input.dispatchEvent(new Event('input'))
}

var rows = document.getElementById('isKwList')
function computeRows() {
  var counts = rows.querySelectorAll('.shuliang')
  var prices = rows.querySelectorAll('.danjia')
  rows.querySelectorAll('.jine').forEach(function (amount, index) {
    if (counts[index]) put(amount, (Math.round((fen(counts[index]) * fen(prices[index])) / 100) / 100).toFixed(2))
  })
}

if (rows) {
  computeRows()
  rows.addEventListener('input', function (event) {
    if (event.target.matches('.shuliang, .danjia')) computeRows()
  })
} else {
  put(document.querySelector('.caigouzonge'), (fen(document.querySelector('#f_mingxi .jine')) / 100).toFixed(2))
}
`

export const purchaseRequest: ServedForm = {
  app_type: 2,
  condition_field: ['caigouzonge', 'origin_dept'],
  table_js: SCRIPT,
  table_field: [
    ...starterFields,
    ...projectFields(),
    field('Textbox', 'shiyou', '采购事由', required),
    field('Choice', 'leibie', '材料类别', { ...required, ...dictionary('purchase_type') }),
    field('Data', 'daohuoriqi', '期望到货', { dataType: 'date' }),
    field('List', 'mingxi', '采购明细', {
      ...required,
      ...table('材料明细表', [
        field('Think', 'cailiao', '材料名称', {
          ...required,
          target: 'material',
          relevance: [
            fills('cailiao', '材料名称', 'name'),
            fills('guige', '规格型号', 'spec'),
            fills('danwei', '单位', 'unit'),
          ],
        }),
        field('Textbox', 'guige', '规格型号'),
        field('Textbox', 'danwei', '单位'),
        field('Num', 'shuliang', '数量', { ...required, numBaseRule: 'noNegative' }),
        field('Money', 'danjia', '单价', { ...required, ...yuan }),
        field('Money', 'jine', '金额', { ...yuan, is_total: '1' }),
      ]),
    }),
    field('Textbox', 'caigouzonge', '采购总额', { ...readOnly, suffix: '元' }),
    field('Describe', 'beizhu', '备注', { maxNum: 200 }),
    field('File', 'fujian', '附件'),
  ],
  head: {
    field_main_title: '#shiyou#',
    ...lines({ leibie: '类别', caigouzonge: '总额', source_prj_name: '项目', daohuoriqi: '到货' }),
  },
  searchedBy: ['source_prj_name', 'shiyou', 'leibie', 'daohuoriqi'],
  flow: [
    approvers('purchase_site', '现场核实', { isChosen: true }),
    approvers('purchase_joint', '物资财务会签', {
      act_type: 'and',
      jobs: ['材料员', '财务经理'],
      from: ['caigouzonge', 50_000],
    }),
    approvers('purchase_head', '领导审批', { act_type: 'or', jobs: ['总经理', '项目经理'] }),
    readers('purchase_copy', ['资料员']),
  ],
  approversEdit: ['daohuoriqi', 'mingxi', 'caigouzonge', 'beizhu', 'fujian'],
}
