import { expect, test } from 'vitest'
import type { ProgressLog, ProgressLogItem } from '@/server'
import { addedFiles, logChanges, logTitle } from './progressLog'

const field = (
  field_sign: string,
  title: string,
  oldVal: string | number,
  value: string,
): ProgressLogItem => ({
  type: 'base',
  field_sign,
  title,
  oldVal,
  value,
  isHide: ['progress_rate', 'reporting_time'].includes(field_sign),
})
const log: ProgressLog = {
  detail_id: '1',
  record_id: '2',
  user_name: '赵铁柱',
  update_time: 0,
  describe: [
    field('sub_name', '分项名称', '砌墙', '砌体工程'),
    field('progress_rate', '完成进度', 30, '50'),
    field('reporting_time', '上报日期', '2026-05-01', '2026-05-20'),
    {
      type: 'File',
      field_sign: 'images',
      title: '上传图片',
      adds: [
        { id: 'a', title: '客餐厅', type: 'jpg' },
        { id: 'b', title: 'plan.pdf', type: 'pdf' },
      ],
      dels: [],
    },
  ],
}

test('an entry of the history tells who has reported what', () => {
  expect(logTitle(log)).toBe('2026-05-20 赵铁柱 上报进度 30%~50%')
  expect(logChanges(log)).toEqual([
    '1.【分项名称】由“砌墙”修改为“砌体工程”',
    '2.【上传图片】新增了客餐厅.jpg，plan.pdf',
  ])
  expect(addedFiles(log).map(({ id }) => id)).toEqual(['a', 'b'])
})
