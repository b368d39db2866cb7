// The fields of an income that a project has received.
import type { FormField } from '@/server/types'
// Imported with its extension, since the local service reads this file too.
import { fixedField as field, hidden, inYuan, picked } from '../fixedField.ts'

// prettier-ignore
export const incomeFields: readonly FormField[] = [
  field('Textbox', 'dengjirenid', '登记人id', { ...hidden, fromId: 'source_user_id' }),
  field('Textbox', 'dengjiren', '登记人', { ...hidden, fromId: 'source_username' }),
  field('Data', 'dengjiriqi', '登记日期', { ...picked, isHidden: true, dataType: 'date', defaultTime: true }),
  field('Textbox', 'project_sn', '项目编号', { ...hidden, fromId: 'source_prj_code', relevanceId: 'nCIyMuRxyNp' }),
  field('Bringback', 'project_name', '项目名称', {
    ...picked,
    fromId: 'source_prj_name',
    target: 'project_data',
    relevance: [
      { id: 'project_name', tit: '项目名称', val: 'xiangmumingcheng' },
      { id: 'project_sn', tit: '项目编号', val: 'project_sn' },
    ],
  }),
  field('Choice', 'gongchengkuanleixing', '工程款类型', { ...picked, type: 'single', isDict: true, code: 'sys_gck_type' }),
  field('Data', 'laikuanriqi', '记账日期', { ...picked, dataType: 'date', defaultTime: true }),
  field('Money', 'laikuanjine', '来款金额', { ...inYuan, rmb: true }),
  field('Photograph', 'shoukuangfang', '收款方', { prompt: '请输入', url: '' }),
  field('Textbox', 'shoukuangkaihuhang', '收款开户行'),
  field('Textbox', 'shoukuangzhanghao', '收款账号'),
  field('Textbox', 'fukuangfang', '付款方'),
  field('Textbox', 'fukuangkaihuhang', '付款开户行'),
  field('Textbox', 'fukuangzhanghao', '付款账号'),
  field('Textbox', 'huizhidanhao', '回执单号'),
  field('Textbox', 'yewuleixing', '业务类型'),
  field('Textbox', 'zhaiyao', '摘要'),
  field('Describe', 'beizhu', '备注', { isRequired: '0', maxNum: '500' }),
]
