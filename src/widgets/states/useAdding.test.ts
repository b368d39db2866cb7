import { expect, onTestFinished, test } from 'vitest'
import type { Arrival } from '@/server'
import { readSavedPages, reopen, savePages, startSaving } from '@/shell'
import { settle, startApp } from '@/testing'
import { useAdding } from './useAdding'

/** A page that stores names. The server has one of them already. */
async function startAdding() {
  let add!: ReturnType<typeof useAdding>
  const app = await startApp(() => (add = useAdding()))
  const stored = [{ id: '1', name: '张三' }]
  const fetchAlike = () => Promise.resolve([...stored])
  const store = (name: string) => void stored.push({ id: String(stored.length + 1), name })
  return {
    app,
    add: (...args: Parameters<typeof add>) => add(...args),
    stored,
    save: (name: string) =>
      add(fetchAlike, () => {
        store(name)
        return Promise.resolve('answered')
      }),
    /** It arrives, but nobody learns of it. */
    lose: (name: string) =>
      add(fetchAlike, () => {
        store(name)
        return Promise.reject(new Error('no line'))
      }).catch(String),
    /** What the request itself is told, once it has been taken. */
    look: (name: string) =>
      add(fetchAlike, ({ hasArrived }: Arrival) => {
        store(name)
        return hasArrived()
      }),
  }
}

test('of what is alike, only what has come since the write is taken for it', async () => {
  const { look, save } = await startAdding()
  expect(await look('张三')).toEqual({ id: '2', name: '张三' })
  expect(await save('张三')).toBe('answered')
})

test('an earlier try that has arrived is not sent twice without a question, also after a reload', async () => {
  const { app, stored, save, lose } = await startAdding()
  onTestFinished(() => startSaving(() => undefined))
  startSaving(() => ({ user: '1', company: { id: '', name: '' } }))
  await lose('李四')
  savePages()
  reopen(readSavedPages('1')?.pages ?? [])
  await settle()

  for (const [button, answer, count] of [
    ['再提交', 'answered', 3],
    ['不用了', { data: { id: '4', name: '王五' } }, 4],
  ] as const) {
    const saving = save('李四')
    await settle()
    expect(app.dialogs()[0]).toContain('上次提交的内容可能已保存')
    await app.tap(button)
    expect([await saving, stored.length]).toEqual([answer, count])
    if (count === 3) await lose('王五')
  }
})

test('nobody waits for what has been asked ahead, but after a loss the newest answer counts', async () => {
  const { app, add, stored, lose } = await startAdding()
  const ahead = Promise.resolve([...stored])
  const never = () => new Promise<never>(() => undefined)
  expect(await add(never, () => Promise.resolve('answered'), { ahead })).toBe('answered')
  await lose('李四')
  void add(() => Promise.resolve([...stored]), never, { ahead })
  await settle()
  expect(app.dialogs()[0]).toContain('上次提交的内容可能已保存')
})

test('a name that was there all along is not taken for the last try, which had another', async () => {
  const { app, add, stored, lose } = await startAdding()
  await lose('李四')
  stored.pop()
  const fetchNamesakes = () => Promise.resolve(stored.filter(({ name }) => name === '张三'))
  expect(await add(fetchNamesakes, () => Promise.resolve('answered'))).toBe('answered')
  expect(app.dialogs()).toEqual([])
})
