import { PURCHASES } from './contract.ts'
import {
  dictionary,
  field,
  fills,
  hidden,
  idOf,
  lines,
  projectFields,
  readers,
  readOnly,
  required,
  single,
  starterFields,
  table,
  yuan,
  type ServedForm,
} from './fields.ts'

/** A form with every kind of field. */
export const siteLog: ServedForm = {
  app_type: 1,
  table_field: [
    ...starterFields,
    field('Description', 'xuzhi', '填写须知', {
      describe: '<p>请在<b>当天收工前</b>如实填写，带 * 的为必填项。</p>',
    }),
    field('Caption', 'gaikuang', '施工概况', { styles: 'color: #1466eb' }),
    ...projectFields({ isRequired: '0' }),
    field('Textbox', 'bianhao', '日志编号', {
      ...required,
      isVerify: true,
      paralanguage: '同一编号只能登记一次。',
    }),
    field('Data', 'riqi', '施工日期', { dataType: 'date', defaultTime: true }),
    field('Data', 'kaigong', '开工时间', { dataType: 'time' }),
    field('Data', 'yanshou', '验收时间', { dataType: 'dateTime' }),
    field('Data', 'yuefen', '结算月份', { dataType: 'dateMonth' }),
    field('Choice', 'tianqi', '天气', {
      ...required,
      ...single(['晴', '阴', '雨', '雪']),
      relationShow: { 雨: [idOf('cuoshi')] },
    }),
    field('Textbox', 'cuoshi', '防雨措施', hidden),
    field('Choice', 'gongzhong', '到场工种', { type: 'multiple', isDict: true, code: 'team_type' }),
    field('Num', 'renshu', '出勤人数', { suffix: '人', numBaseRule: 'noNegative' }),
    field('Slider', 'jindu', '形象进度', { suffix: '%', value: '0', customConfig: { step: 5 } }),
    field('Switch', 'jiaban', '夜间加班', { value: '0' }),
    field('Site', 'didian', '施工地点', { ...required, inDetailTitle: '详细位置' }),
    field('Textbox', 'zongjindu', '总体进度', {
      ...readOnly,
      prompt: '以进度上报为准',
      toModule: 'OverallProgress',
    }),
    field('Caption', 'feiyong', '人员与费用'),
    field('Bringback', 'bumen', '责任部门', {
      target: 'depart',
      relevance: [fills('bumen', '责任部门', 'depart_name')],
    }),
    field('Think', 'banzu', '班组名称', {
      target: 'team',
      relevance: [fills('banzu', '班组', 'name'), fills('dianhua', '电话', 'phone')],
    }),
    field('Textbox', 'dianhua', '班组电话', { baseRules: 'phone' }),
    field('Money', 'chanzhi', '当日产值', { ...required, ...yuan, rmb: true }),
    field('Association', 'caigoudan', '相关采购', {
      target: PURCHASES,
      relevance: [fills('caigoudan', '事由', 'shiyou'), fills('caigou_id', '单号', 'id')],
    }),
    field('Textbox', 'caigou_id', '采购单号', { ...readOnly, relevanceId: idOf('caigoudan') }),
    field('Affiliated', 'jinchang', '选择材料', {
      target: PURCHASES,
      link_table: 'mingxi',
      properties: 'caigou_id',
      relevance: [fills('cailiao', '材料')],
    }),
    field('Textbox', 'cailiao', '进场材料', readOnly),
    field(
      'List',
      'jixie',
      '机械台班',
      table('台班明细', [
        field('Textbox', 'mingcheng', '机械名称', required),
        field('Num', 'taiban', '台班', { is_total: '1' }),
        field('Money', 'feiyong', '费用', { ...yuan, is_total: '1' }),
        field('Site', 'laiyuan', '调出地', { inDetailTitle: '调出工地' }),
        field('File', 'danju', '单据'),
      ]),
    ),
    field('List', 'lingxing', '零星用工', {
      pattern: '1',
      ...table('用工明细', [
        field('Choice', 'gongzhong', '工种', { ...required, ...dictionary('team_type'), isOnly: true }),
        field('Money', 'gongzi', '工资', { ...yuan, is_total: '1' }),
      ]),
    }),
    field('List', 'yinhuan', '安全隐患', {
      pattern: '2',
      ...table('隐患明细', [
        field('Textbox', 'buwei', '部位'),
        field('Choice', 'dengji', '等级', single(['一般', '重大'])),
      ]),
    }),
    field('Describe', 'jishi', '施工记事', { maxNum: 500 }),
    field('Img', 'pingmiantu', '平面图', { ...readOnly, value: 'flow/11/demo/site-1.svg' }),
    field('File', 'fujian', '附件', { limit: 3 }),
  ],
  head: {
    field_main_title: '施工日志 #bianhao#',
    ...lines({ riqi: '日期', tianqi: '天气', renshu: '出勤', chanzhi: '产值' }),
  },
  searchedBy: ['bianhao', 'riqi', 'tianqi', 'chanzhi'],
  flow: [readers('log_copy', ['项目经理'])],
}
