import { expect, test, vi } from 'vitest'
import { SECOND } from '@/lib'
import type { SubItem } from '@/server'
import { settle, startApp } from '@/testing'
import { useWorkReport } from './useWorkReport'

test('the log of a report tells all that the server has answered', async () => {
  const day = '2026-05-20'
  const work = {
    ...{ id: '1', area_id: '2', project_sn: 'XM', sub_name: '砌墙', acreage: '12', progress_rate: '10' },
    ...{ plan_start_time: day, plan_finish_time: day, reporting_time: day, images: [] },
  } as unknown as SubItem
  let report!: ReturnType<typeof useWorkReport>
  const app = await startApp(() => (report = useWorkReport({ ...work })))
  report.form.cells.value.find(({ field }) => field.id === 'progress_rate')?.enter('20')

  const stored = { detail_id: '1', record_id: '4', log_sn: 'L7' }
  const sent: unknown[] = []
  void report.save().catch((error: unknown) => sent.push(String(error)))
  for (let turn = 0; turn < 5; turn++) {
    await settle()
    for (const { url, body, ...request } of app.sent.splice(0)) {
      const isReport = url.endsWith('/report_child')
      if (isReport || url.endsWith('/storeLog')) sent.push(body)
      await request.answer({ code: 1, data: isReport ? stored : { list: [work] } })
    }
    await vi.advanceTimersByTimeAsync(SECOND)
  }
  expect(sent).toMatchObject([{ progress_rate: '20' }, stored])
})
