import { expect, test } from 'vitest'
import type { ReportFile, SubItem } from '@/server'
import { reportChanges, reportFile, saysNothing } from './reportChanges'
import { newWorkFault, newWorkFields, reportFault, reportFields } from './workForm'

const TODAY = '2026-05-20'
const photo: ReportFile = { id: 'a', url: 'a.jpg', type: 'pic', title: '主卧', logType: 'jpg' }
const info: SubItem = {
  id: '1',
  area_id: '2',
  project_sn: 'XM',
  sub_name: '砌墙',
  acreage: 12,
  plan_start_time: '2026-05-01',
  plan_finish_time: '2026-05-30',
  progress_rate: 30,
  reporting_time: TODAY,
  images: [photo],
}

function fieldsWith(changes: object = {}) {
  const values: Record<string, unknown> = { ...info, ...changes }
  return reportFields(info, TODAY).map(
    (field) => ({ ...field, value: values[field.field_sign] }) as typeof field,
  )
}

test('a report tells progress and date in any case, and else only what has changed', () => {
  const same = reportChanges(info, fieldsWith({ progress_rate: '30', acreage: '12' }), [photo])
  expect(same).toHaveLength(2)
  expect(saysNothing(same)).toBe(true)

  const video = reportFile({ id: 'b', url: 'b' }, { type: 'video/mp4', name: '次卧.验收.mp4' })
  const changes = reportChanges(info, fieldsWith({ progress_rate: '50', sub_name: '砌体' }), [video])
  expect(saysNothing(changes)).toBe(false)
  expect(changes).toMatchObject([
    { title: '分项名称', oldVal: '砌墙', value: '砌体', isHide: false },
    { title: '完成进度', oldVal: 30, value: '50', isHide: true },
    { title: '上报日期', oldVal: TODAY, value: TODAY, isHide: true },
    { adds: [{ id: 'b', title: '次卧.验收', type: 'mp4' }], dels: [{ id: 'a', title: '主卧', type: 'jpg' }] },
  ])
})

test('a report names the last value that is missing, a new work the first', () => {
  expect(reportFault(fieldsWith())).toBeUndefined()
  expect(reportFault(fieldsWith({ sub_name: ' ', acreage: '' }))?.message).toBe('请输入【工程量】')
  expect(reportFault(fieldsWith({ acreage: '两天' }))?.message).toBe('请正确输入【工程量】')
  expect(reportFault(fieldsWith({ reporting_time: '' }))?.message).toBe('请选择【上报日期】')
  expect(newWorkFault(newWorkFields)?.message).toBe('请先输入分项名称')
})
