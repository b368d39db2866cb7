// The form of a bond. The server keeps its values under these signs; the local service reads this list, too.
import type { FormField } from '@/server/types'
import { choice, hidden, picked, required, typed } from '../../engines/forms/model/fieldParts.ts'

const day = { element: 'Data', dataType: 'date', ...picked, prompt: '请选择日期' } as const

/** The bond's type decides which fields are shown and required, and what they are called: see `layOutBond`. */
// prettier-ignore
export const bondFields: readonly FormField[] = [
  { element: 'Caption', id: 'nBaYZIUrz9a', field_sign: 'jibenxinxi', title: '基本信息' },
  { ...typed, ...hidden, element: 'Textbox', id: 'nD6gm5TU2kw', field_sign: 'fqrid', title: '登记人id', fromId: 'source_user_id' },
  { ...typed, ...hidden, element: 'Textbox', id: 'nD6gpyARPtM', field_sign: 'fqr', title: '登记人', fromId: 'source_username' },
  { ...picked, ...hidden, element: 'Data', id: 'nD6gx19lWl5', field_sign: 'dengjiriqi', title: '登记日期', dataType: 'date', defaultTime: true },
  { ...typed, ...hidden, element: 'Textbox', id: 'nENqs65gulp', field_sign: 'project_sn', title: '项目编号', fromId: 'source_prj_code' },
  {
    ...picked, ...required, element: 'Bringback', id: 'nD6gAYn4Bbi', field_sign: 'xiangmumingcheng', title: '项目名称', fromId: 'source_prj_name',
    target: 'project_data',
    relevance: [
      { id: 'nENqs65gulp', val: 'project_sn' },
      { id: 'nD6gAYn4Bbi', val: 'xiangmumingcheng' },
      { id: 'nENqs65yDq4', val: 'xiangmuguishu' },
      { id: 'nENqs65pVCU', val: 'lianxidianhua' },
      { id: 'nENqs65pVCP', val: 'hetongzongjine' },
      { id: 'nENqs65pVC1', val: 'jianshedanwei' },
      { id: 'nENqs65pVC2', val: 'bank_account' },
      { id: 'nENqs65pVC3', val: 'bank_name' },
      { id: 'nENqs65pVCx', val: 'kaihumingcheng' },
    ],
    // A project brings no contract number, and the number from the project picked before would be wrong.
    changeDelRelevance: ['nENqs65cZZf'],
  },
  { ...typed, ...hidden, element: 'Textbox', id: 'nENqs65cZZf', field_sign: 'hetongbianhao', title: '合同编号', fromId: 'source_hetongbianhao' },
  { ...typed, ...required, element: 'Textbox', id: 'nENqs65yDq4', field_sign: 'lianxiren', title: '负责人', fromId: 'source_lianxiren' },
  { ...typed, ...required, element: 'Textbox', id: 'nENqs65pVCU', field_sign: 'lianxidianhua', title: '联系方式', fromId: 'source_lianxifangshi' },
  { ...choice, id: 'nD6h8_x-zsB', field_sign: 'bzjlx', title: '保证金类型', code: 'bond_type' },
  { ...typed, ...hidden, status: 0, element: 'Textbox', id: 'nENqs65pVCP', field_sign: 'hetongzongjine', title: '合同金额', isAmount: true },
  { element: 'Caption', id: 'nBaYZIUrz9a', field_sign: 'zhaobiaoxinxi', title: '招标信息' },
  { ...typed, status: 0, element: 'Textbox', id: 'nENqs65pVC1', field_sign: 'jianshedanwei', title: '建设/招标单位' },
  { ...typed, ...required, element: 'Textbox', id: 'nENqs65pVCx', field_sign: 'kaihumingcheng', title: '开户名称' },
  { ...typed, ...required, element: 'Textbox', id: 'nENqs65pVC3', field_sign: 'kaihuhang', title: '开户行' },
  { ...typed, ...required, element: 'Num', id: 'nENqs65pVC2', field_sign: 'yinhangzhanghao', title: '银行账号' },
  { element: 'Switch', id: 'dingshifasong', field_sign: 'sftgsj', title: '提供收据', status: 1, value: 0 },
  { element: 'Caption', id: 'nBaYZIUrz9a', field_sign: '', title: '保证金信息' },
  { ...typed, ...required, element: 'Num', id: 'nGyXpG8Q4_x', field_sign: 'bzjbl', title: '保证金比例', suffix: '%' },
  { ...typed, ...required, element: 'Num', id: 'nENqs65pVCi', field_sign: 'bzjje', title: '保证金额', isAmount: true },
  { ...typed, element: 'Num', id: 'nENqs65pVCp', field_sign: 'bzjzjrje', title: '投标保证金转入金额', isAmount: true },
  { ...typed, ...required, status: 0, element: 'Num', id: 'nENqs65pVCy', field_sign: 'bzjbjje', title: '本次补交保证金', isAmount: true },
  { ...choice, id: 'nD6h8_x-zsL', field_sign: 'fukuangfangshi', title: '付款方式', code: 'sys_pay_type' },
  { ...day, id: 'nyHBeX1euNy', field_sign: 'fukuanqixian', title: '付款期限' },
  { ...day, id: 'nyHBeX1euNz', field_sign: 'thbzjsj', title: '退保证金时间' },
  { ...typed, element: 'Describe', id: 'nCiXCvuWNWa', field_sign: 'shuoming', title: '说明/备注', maxNum: 500 },
]
