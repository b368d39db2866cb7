// The form of a budget change. The server keeps its values under these signs; the local service reads this list, too.
import type { Field, FormField, ListKeys } from '@/server/types'
import { choice, hidden, picked, required, typed } from '../../engines/forms/model/fieldParts.ts'

/** Planned costs, one card for each subject. */
function costs(
  own: Pick<Field<'List'>, 'id' | 'field_sign' | 'title'>,
  code: string,
  [kemu, zhanhetongbili, xiaoji]: [string, string, string],
): Field<'List'> {
  return {
    ...own,
    element: 'List',
    status: '1',
    isRequired: '0',
    pattern: '1',
    kwCustomTyPe: 'yusuanbiangeng',
    showTitle: { left: 'kemu', right: 'xiaoji' },
    showList: [zhanhetongbili],
    listData: {
      subheading: '明细表',
      rowData: [],
      header: [
        { ...choice, id: kemu, field_sign: 'kemu', title: '科目', code },
        {
          ...typed,
          element: 'Num',
          id: zhanhetongbili,
          field_sign: 'zhanhetongbili',
          title: '占合同比例',
          suffix: '%',
        },
        {
          ...typed,
          element: 'Money',
          id: xiaoji,
          field_sign: 'xiaoji',
          title: '小计',
          unit: '￥',
          thousandth: true,
          is_total: 1,
        },
      ],
    },
  }
}

// prettier-ignore
export const budgetChangeFields: readonly FormField[] = [
  { ...typed, ...hidden, element: 'Textbox', id: 'nD6gm5TU2kw', field_sign: 'dengjirenid', title: '登记人id', fromId: 'source_user_id' },
  { ...typed, ...hidden, element: 'Textbox', id: 'nD6gpyARPtM', field_sign: 'dengjiren', title: '登记人', fromId: 'source_username' },
  { ...picked, ...hidden, element: 'Data', id: 'nD6gx19lWl5', field_sign: 'dengjiriqi', title: '登记日期', dataType: 'date', defaultTime: true },
  { ...typed, ...hidden, element: 'Textbox', id: 'nENqs65gulS', field_sign: 'project_sn', title: '项目编号', fromId: 'source_prj_code' },
  {
    ...picked, ...required, element: 'Bringback', id: 'nD6gAYn4Bbi', field_sign: 'xiangmumingcheng', title: '项目名称', fromId: 'source_prj_name',
    target: 'project_data',
    relevance: [
      { id: 'nENqs65gulS', val: 'project_sn' },
      { id: 'nD6gAYn4Bbi', val: 'xiangmumingcheng' },
      { id: 'nENqs65yDq4', val: 'hetongmingcheng' },
      { id: 'nENqs65cZZf', val: 'hetongbianhao' },
      { id: 'nENqs65pVCU', val: 'hetongzongjine' },
    ],
  },
  { ...typed, ...hidden, element: 'Textbox', id: 'nENqs65cZZf', field_sign: 'hetongbianhao', title: '合同编号', fromId: 'source_hetongbianhao' },
  { ...typed, status: 0, element: 'Textbox', id: 'nENqs65yDq4', field_sign: 'hetongmingcheng', title: '合同名称', fromId: 'source_hetongmingcheng' },
  { ...typed, status: 0, element: 'Textbox', id: 'nENqs65pVCU', field_sign: 'hetongjine', title: '合同金额', isAmount: true, fromId: 'source_hetongzongjine' },
  { ...choice, id: 'nD6h8_x-zsB', field_sign: 'jishuifangshi', title: '计税方式', code: 'tax_mode' },
  { ...choice, id: 'nD6hfn2Dq3N', field_sign: 'shuilv', title: '税率', code: 'tax_rate' },
  {
    ...typed, ...required, element: 'Num', id: 'nGyXpG8Q4_x', field_sign: 'chengbenkongzhihongxian', title: '成本控制红线', suffix: '%',
    paralanguage: '成本控制红线用于项目成本警戒、预警',
  },
  { ...typed, element: 'Describe', id: 'nD6hkweSwEG', field_sign: 'beizhu', title: '备注', maxNum: 500 },
  costs({ id: 'nD6hoQfU5Y8', field_sign: 'child_ysbg_laowu', title: '劳务' }, 'construction_type', ['nD6hs44ComA', 'nD6hzuGlw3G', 'nD6hCGpLE3G']),
  costs({ id: 'nD6hGkcYttG', field_sign: 'child_ysbg_cailiao', title: '材料' }, 'purchase_type', ['nD6hGD3QvX_', 'nD6hR9Wg8Pu', 'nD6hU6VSOv_']),
  costs({ id: 'nD6hYamZadU', field_sign: 'child_ysbg_qita', title: '间接费' }, 'other_course', ['nD6i0xS5dXW', 'nD6i4Kfqb3L', 'nD6i77Bq14q']),
  { ...typed, ...required, element: 'Money', id: 'nD6iarx4S0l', field_sign: 'yusuanjine', title: '预算金额', unit: '￥', rmb: true, thousandth: true },
  { ...typed, element: 'File', id: 'nD6ielqxuXn', field_sign: 'fujian', title: '附件', paralanguage: '上传变更文件', limit: 20, value: [] },
]

export const BUDGET_LISTS = {
  child_ysbg_laowu: 'labor',
  child_ysbg_cailiao: 'material',
  child_ysbg_qita: 'other',
} as const satisfies ListKeys
