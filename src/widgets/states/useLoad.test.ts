import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { RequestFailure } from '@/server'
import { useLoad } from './useLoad'

test('a refresh keeps what is in sight, a reload drops it, and only the newest answer counts', async () => {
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

  void load.reload()
  expect(seen()).toEqual(['loading', undefined])
  void load.reload()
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
