import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { MINUTE } from '@/lib'
import { mineApi, RequestFailure } from '@/server'
import { pressBack } from '@/shell'
import { onLoadFailure } from '@/store'
import { startApp } from '@/testing'
import { useLoad } from './useLoad'

test('a refresh keeps what is in sight, starting over drops it, and only the newest answer counts', async () => {
  const asked: ((rows?: string[]) => Promise<unknown>)[] = []
  const load = useLoad(
    () =>
      new Promise<string[]>((resolve, reject) => {
        asked.push((rows) => {
          if (rows) resolve(rows)
          else reject(new RequestFailure({}, true))
          return new Promise((done) => setTimeout(done))
        })
      }),
    (rows) => rows.length === 0,
  )
  const seen = () => [load.state.value, load.data.value]

  await asked[0]?.()
  expect(seen()).toEqual(['failed', undefined])
  void load.refresh()
  await asked[1]?.(['a'])
  void load.refresh()
  await asked[2]?.()
  expect(seen()).toEqual(['ready', ['a']])

  void load.startOver()
  expect(seen()).toEqual(['loading', undefined])
  void load.startOver()
  await asked[4]?.(['new'])
  await asked[3]?.(['old'])
  expect(seen()).toEqual(['ready', ['new']])
  load.data.value = []
  expect(load.state.value).toBe('empty')
})

test('nothing is asked for a page that has closed', () => {
  const fetchData = vi.fn()
  const page = effectScope()
  const load = page.run(() => useLoad(fetchData))
  page.stop()
  void load?.refresh()
  expect(fetchData).toHaveBeenCalledOnce()
})

test('a lost refresh is made up for in silence, and takes back nothing that the page has changed', async () => {
  const app = await startApp()
  const load = useLoad(async () => (await mineApi.api_help_detail({ id: '1' })).data.data_name)
  const answer = (data_name: string) => app.last().answer({ code: 1, data: { data_name } })
  await answer('old')
  void load.refresh()
  await app.last().fail()
  await app.tap('确认')
  await vi.advanceTimersByTimeAsync(MINUTE)
  await app.last().fail()
  expect([app.sent.length, load.data.value, app.dialogs()]).toEqual([3, 'old', []])

  await vi.advanceTimersByTimeAsync(MINUTE)
  load.data.value = 'changed'
  await answer('before the change')
  expect(load.data.value).toBe('changed')
  await vi.advanceTimersByTimeAsync(MINUTE)
  await answer('new')
  await vi.advanceTimersByTimeAsync(MINUTE)
  expect([app.sent.length, load.data.value]).toEqual([5, 'new'])
})

test('a page that shows a failure itself does so once: a lost refresh is repeated in silence, a refused one not at all', async () => {
  const app = await startApp()
  const ask = () => mineApi.api_help_detail({ id: '1' }, { noErrTip: true })
  const load = useLoad(() => ask().catch(onLoadFailure(() => undefined)))
  await app.last().answer({ code: 1, data: {} })
  void load.refresh()
  await app.last().fail()
  expect(app.dialogs()).toHaveLength(1)
  pressBack('key')
  await vi.advanceTimersByTimeAsync(MINUTE)
  await app.last().fail()
  expect([app.sent.length, app.dialogs()]).toEqual([3, []])

  void load.refresh()
  await app.last().answer({ code: 0, msg: '数据不存在' })
  expect(app.dialogs()).toHaveLength(1)
  pressBack('key')
  await vi.advanceTimersByTimeAsync(MINUTE)
  expect([app.sent.length, app.dialogs()]).toEqual([4, []])
})
