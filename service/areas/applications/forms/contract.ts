import {
  approvers,
  dictionary,
  field,
  fills,
  idOf,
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

/** The `app_id` of the purchase request. */
export const PURCHASES = '1'

export const contract: ServedForm = {
  app_type: 2,
  condition_field: ['hetongjine'],
  table_field: [
    ...starterFields,
    field('Caption', 'jiben', '基本信息'),
    ...projectFields({ changeDelRelevance: ['caigoudan', 'caigou_id', 'qingdan'].map(idOf) }),
    field('Textbox', 'hetongmingcheng', '合同名称', required),
    field('Textbox', 'hetongbianhao', '合同编号', { ...required, isVerify: true }),
    field('Money', 'hetongjine', '合同金额', { ...required, ...yuan, rmb: true }),
    field('Choice', 'shuilv', '税率', { ...dictionary('tax_rate'), suffix: '%' }),
    field('Bringback', 'fuzeren', '负责人', {
      target: 'user',
      relevance: [fills('fuzeren', '负责人', 'username')],
    }),
    field('Caption', 'duifang', '对方单位'),
    field('Think', 'gongyingshang', '供应商', {
      ...required,
      target: 'supplier',
      relevance: [fills('gongyingshang', '供应商', 'name'), fills('lianxidianhua', '联系电话', 'phone')],
    }),
    field('Textbox', 'lianxidianhua', '联系电话', { baseRules: 'phoneOrLandline' }),
    field('Caption', 'yiju', '采购依据'),
    field('Association', 'caigoudan', '采购申请', {
      target: PURCHASES,
      relevance: [fills('caigoudan', '事由', 'shiyou'), fills('caigou_id', '单号', 'id')],
    }),
    field('Textbox', 'caigou_id', '采购单号', {
      ...readOnly,
      isHidden: true,
      relevanceId: idOf('caigoudan'),
    }),
    field('List', 'qingdan', '合同清单', {
      pattern: '2',
      ...table('合同清单', [
        field('Affiliated', 'xuanze', '选择材料', {
          target: PURCHASES,
          link_table: 'mingxi',
          properties: 'caigou_id',
          relevance: [
            { id: 'cailiao', val: 'cailiao', tit: '材料' },
            { id: 'shuliang', val: 'shuliang', tit: '数量' },
            { id: 'jine', val: 'jine', tit: '金额' },
          ],
        }),
        field('Textbox', 'cailiao', '材料名称'),
        field('Num', 'shuliang', '数量'),
        field('Money', 'jine', '金额', { ...yuan, is_total: '1' }),
      ]),
    }),
    field('File', 'wenjian', '合同文件'),
  ],
  head: {
    field_main_title: '#hetongmingcheng#',
    field_url: 'wenjian',
    ...lines({ hetongbianhao: '编号', hetongjine: '金额' }),
  },
  searchedBy: ['hetongmingcheng', 'hetongjine', 'shuilv'],
  flow: [
    approvers('contract_finance', '财务审核', { jobs: ['财务经理'] }),
    approvers('contract_head', '总经理审批', { jobs: ['总经理'], from: ['hetongjine', 100_000] }),
    readers('contract_copy', ['施工员']),
  ],
  approversEdit: ['hetongjine', 'shuilv', 'wenjian'],
  needsOpinion: true,
}
