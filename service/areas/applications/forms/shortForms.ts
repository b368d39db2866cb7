// The everyday forms, which have nothing special about them.
import {
  approvers,
  field,
  lines,
  projectFields,
  required,
  single,
  starterFields,
  yuan,
  type ServedForm,
} from './fields.ts'

const day = { ...required, dataType: 'date' } as const

export const payment: ServedForm = {
  app_type: 2,
  condition_field: ['jine'],
  table_field: [
    ...starterFields,
    ...projectFields(),
    field('Textbox', 'shoukuanfang', '收款单位', required),
    field('Money', 'jine', '付款金额', { ...required, ...yuan, rmb: true }),
    field('Textbox', 'yongtu', '款项用途', required),
    field('Choice', 'fukuanleixing', '付款类型', single(['材料款', '劳务款', '分包款', '其他'])),
    field('File', 'fujian', '付款依据'),
  ],
  head: { field_main_title: '#shoukuanfang#', ...lines({ jine: '金额', yongtu: '用途' }) },
  searchedBy: ['source_prj_name', 'shoukuanfang', 'jine', 'faqirq'],
  flow: [
    approvers('payment_finance', '财务审核', { jobs: ['财务经理'] }),
    approvers('payment_head', '总经理审批', { jobs: ['总经理'], from: ['jine', 20_000] }),
  ],
}

export const machineShift: ServedForm = {
  app_type: 2,
  table_field: [
    ...starterFields,
    ...projectFields(),
    field('Textbox', 'jixie', '机械名称', required),
    field('Data', 'riqi', '使用日期', { ...day, defaultTime: true }),
    field('Num', 'taiban', '台班数', { value: '1.00', suffix: '台班' }),
    field('Describe', 'neirong', '工作内容', { maxNum: 200 }),
  ],
  head: { field_main_title: '#jixie#', ...lines({ riqi: '日期', taiban: '数量' }) },
  searchedBy: ['source_prj_name', 'jixie', 'riqi'],
  flow: [approvers('machine_head', '项目签认', { act_type: 'or', jobs: ['总经理', '项目经理'] })],
}

export const sealUse: ServedForm = {
  app_type: 2,
  table_field: [
    ...starterFields,
    field('Textbox', 'wenjianming', '文件名称', required),
    field('Choice', 'yinzhang', '印章类型', { ...required, ...single(['公章', '合同章', '项目章']) }),
    field('File', 'fujian', '用印文件'),
  ],
  head: { field_main_title: '#wenjianming#', ...lines({ yinzhang: '印章' }) },
  searchedBy: ['wenjianming', 'yinzhang'],
  flow: [approvers('seal_head', '总经理审批', { jobs: ['总经理'] })],
}

export const leave: ServedForm = {
  app_type: 2,
  table_field: [
    ...starterFields,
    field('Choice', 'leixing', '请假类型', { ...required, ...single(['事假', '病假', '调休']) }),
    field('Data', 'kaishi', '开始日期', day),
    field('Data', 'jieshu', '结束日期', day),
    field('Describe', 'shiyou', '请假事由', { maxNum: 200 }),
  ],
  head: { field_main_title: '#fqr# #leixing#', ...lines({ kaishi: '开始', jieshu: '结束' }) },
  searchedBy: ['leixing', 'kaishi'],
  period: ['kaishi', 'jieshu'],
  flow: [approvers('leave_head', '领导审批', { act_type: 'or', jobs: ['总经理', '项目经理'] })],
}
