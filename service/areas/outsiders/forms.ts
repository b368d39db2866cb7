// The application for orders of material, which suppliers open by a link, and the one that takes a shipment into stock.
import {
  dictionary,
  field,
  lines,
  projectFields,
  readers,
  required,
  single,
  starterFields,
  table,
  yuan,
  type ServedForm,
} from '../applications/forms/fields.ts'

export const [SUPPLY, STOCK_IN] = ['材料供货', '入库登记']

/** On the page for one row: an amount follows its count and price, until it is typed itself. */
const amountScript = (count: string, total: string) => `
var card = document.getElementById('childForm')
function fen(name) {
  return Math.round((parseFloat(card.querySelector('.' + name).value) || 0) * 100)
}
if (card) {
  card.addEventListener('input', function (event) {
    if (!event.target.matches('.${count}, .danjia')) return
    var amount = card.querySelector('.${total}')
    amount.value = (Math.round((fen('${count}') * fen('danjia')) / 100) / 100).toFixed(2)
    amount.dispatchEvent(new Event('input'))
  })
}
`

const materialColumns = [
  field('Textbox', 'cailiaomingcheng', '材料名称', required),
  field('Choice', 'cailiaofenlei', '材料分类', dictionary('material_type')),
  field('Textbox', 'pinpai', '品牌'),
  field('Textbox', 'guigexinghao', '规格型号', { isVerify: true }),
  field('Textbox', 'jishucanshu', '技术参数'),
  field('Textbox', 'danwei', '单位'),
  field('Num', 'danjia', '单价'),
]

export const supply: ServedForm = {
  app_type: 1,
  isForOutsiders: true,
  table_js: amountScript('shuliang', 'jine'),
  table_field: [
    ...starterFields,
    ...projectFields(),
    field('Data', 'daohuoshijian', '到货时间', { ...required, dataType: 'date' }),
    field('Site', 'daohuodizhi', '到货地址', { ...required, inDetailTitle: '详细地址' }),
    field('Choice', 'gonghuoleixing', '供货类型', single(['一次性供货', '分批供货'])),
    field('Textbox', 'gongyingshang', '供应商', required),
    field('Textbox', 'lianxiren', '联系人'),
    field('Textbox', 'lianxidianhua', '联系电话', { baseRules: 'phone' }),
    field('Money', 'gonghuojine', '供货金额', { ...required, ...yuan }),
    field('Textbox', 'cailiaofuzeren', '材料负责人'),
    field('Textbox', 'fuzerendianhua', '负责人电话', { baseRules: 'phone' }),
    field('List', 'child_ghxd_gonghuoqingdan', '供货清单', {
      ...required,
      pattern: '1',
      showTitle: { left: 'cailiaomingcheng', right: 'jine' },
      ...table('供货清单', [
        ...materialColumns,
        field('Num', 'shuliang', '数量', required),
        field('Money', 'jine', '金额', { ...yuan, is_total: '1' }),
      ]),
    }),
  ],
  head: {
    field_main_title: '#gongyingshang#',
    ...lines({ gonghuojine: '金额', daohuoshijian: '到货' }),
  },
  searchedBy: ['source_prj_name', 'gongyingshang', 'daohuoshijian'],
  flow: [readers('supply_copy', ['材料员'])],
}

export const stockIn: ServedForm = {
  app_type: 1,
  table_js: amountScript('rukushuliang', 'rukujine'),
  table_field: [
    ...starterFields,
    ...projectFields(),
    field('Textbox', 'gongyingshang', '供应商', required),
    field('Data', 'rukuriqi', '入库日期', { dataType: 'date', defaultTime: true }),
    field('List', 'rukumingxi', '入库明细', {
      ...required,
      pattern: '1',
      showTitle: { left: 'cailiaomingcheng', right: 'rukujine' },
      ...table('入库明细', [
        ...materialColumns.map((column) => ({ ...column, isVerify: false })),
        field('Num', 'rukushuliang', '入库数量', required),
        field('Money', 'rukujine', '入库金额', { ...yuan, is_total: '1' }),
      ]),
    }),
    field('Textbox', 'beizhu', '备注'),
  ],
  head: { field_main_title: '#gongyingshang#', ...lines({ rukuriqi: '入库' }) },
  searchedBy: ['source_prj_name', 'gongyingshang', 'rukuriqi'],
  flow: [readers('stock_copy', ['材料员'])],
}
