import { bondFields } from '../../../src/features/bonds/bondFields.ts'
import { guaranteeFields } from '../../../src/features/bonds/guaranteeFields.ts'
import { approvers, lines, type ServedForm } from '../applications/forms/fields.ts'

export const BOND = '保证金申请'

export const bondForm: ServedForm = {
  app_type: 2,
  condition_field: ['bzjje', 'origin_dept'],
  table_field: [...bondFields],
  isShownByPart: true,
  head: {
    field_main_title: '#xiangmumingcheng#',
    ...lines({ bzjlx: '类型', bzjje: '保证金额', fukuangfangshi: '付款方式', jianshedanwei: '建设单位' }),
  },
  searchedBy: ['xiangmumingcheng', 'bzjlx', 'jianshedanwei', 'fukuanqixian', 'dengjiriqi'],
  flow: [
    approvers('bond_check', '经办复核', { isChosen: true }),
    approvers('bond_head', '总经理审批', { jobs: ['总经理'], from: ['bzjje', 500_000] }),
  ],
}

export const GUARANTEE = '保函办理'

export const guaranteeForm: ServedForm = {
  app_type: 2,
  condition_field: ['zhifujine', 'origin_dept'],
  table_field: [...guaranteeFields],
  head: {
    field_main_title: '#xiangmumingcheng#',
    ...lines({ baohanleixing: '类型', baohanjine: '保函金额', zhifujine: '支付金额', baohanbianhao: '编号' }),
  },
  searchedBy: [
    'xiangmumingcheng',
    'baohanleixing',
    'baohanmingcheng',
    'baohanbianhao',
    'kailiriqi',
    'jiezhiriqi',
  ],
  flow: [
    approvers('guarantee_check', '资金复核', { isChosen: true }),
    approvers('guarantee_head', '总经理审批', { jobs: ['总经理'], from: ['zhifujine', 50_000] }),
  ],
}
