import { beforeEach, expect, test, vi } from 'vitest'
import { MINUTE } from '@/lib'
import { noticeRequests, RequestFailure, type Arrival } from '@/server'
import { settle, startApp } from '@/testing'
import { useAdding } from './useAdding'

interface Person {
  name: string
  phone?: string
}

/** What becomes of a request. */
type Fate = 'answered' | 'unanswered' | 'lost'

let adding: ReturnType<typeof useAdding>
let app: Awaited<ReturnType<typeof startApp>>
let stored: (Person & { id: string })[]

const store = (person: Person) => void stored.push({ id: String(stored.length + 1), ...person })
const fetchAlike = ({ name }: Person) => Promise.resolve(stored.filter((held) => held.name === name))

function write(fate: Fate) {
  return (person: Person, { noteSent }: Arrival) => {
    noteSent?.()
    if (fate !== 'lost') store(person)
    return fate === 'answered' ? Promise.resolve(fate) : Promise.reject(new Error('no line'))
  }
}

const save = ({ name, phone = '' }: Person, fate: Fate = 'answered') =>
  adding.add({ name, phone }, fetchAlike, write(fate)).catch(() => 'no line')

beforeEach(async () => {
  stored = []
  store({ name: '张三' })
  app = await startApp(() => (adding = useAdding()))
})

test('of what is alike, only what has come since the write is taken for it', async () => {
  const look = async (person: Person, { hasArrived }: Arrival) => {
    store(person)
    return hasArrived?.()
  }
  expect(await adding.add({ name: '张三' }, fetchAlike, look)).toMatchObject({ id: '2' })
  expect(await save({ name: '张三' })).toBe('answered')
})

test('a try that has arrived unnoticed ends with the next tap, also after a restart', async () => {
  await save({ name: '李四' }, 'unanswered')
  await app.restart()
  expect([await save({ name: '李四' }), app.dialogs()]).toEqual([{ data: stored[1] }, []])
  expect(await save({ name: '李四' })).toBe('answered')
})

test.each([
  // the earlier try, what a colleague adds, the next try, whether the user is asked
  ['unanswered', undefined, { name: '李思' }, true],
  ['lost', { name: '李四', phone: '139' }, { name: '李四' }, true],
  ['lost', { name: '李思' }, { name: '李思' }, false],
  ['lost', undefined, { name: '张三' }, false],
] as const)('after one that was %s, and %j, the next %j asks: %s', async (fate, other, next, isAsked) => {
  await save({ name: '李四' }, fate)
  if (other) store(other)
  await app.restart()
  const saving = save(next)
  await settle()
  expect(app.dialogs()).toHaveLength(isAsked ? 1 : 0)
  if (isAsked) await app.tap('不用了')
  expect(await saving).toBe(isAsked ? undefined : 'answered')
})

test('whoever wants another one gets it', async () => {
  await save({ name: '李四' }, 'unanswered')
  const saving = save({ name: '李四', phone: '139' })
  await settle()
  await app.tap('再提交')
  expect([await saving, stored.length]).toEqual(['answered', 3])
})

test('where the server refuses to tell of the last try, the user decides', async () => {
  const refusal = new RequestFailure({ code: 0, msg: '该班组已被删除' }, true)
  const fetchLeft = (sent: Person) => (sent.name === '李四' ? Promise.reject(refusal) : fetchAlike(sent))
  await save({ name: '李四' }, 'unanswered')
  const saving = adding.add({ name: '王五' }, fetchLeft, write('answered'))
  await settle()
  await app.tap('再提交')
  expect(await saving).toBe('answered')
})

test('nothing older is taken for what went out without a network', async () => {
  const noLine = new RequestFailure({ errMsg: 'no line' }, true)
  const save = (fetch: () => Promise<typeof stored>, fate: Fate) =>
    adding.add({ name: '张三' }, fetch, write(fate)).catch(() => 'no line')
  await save(() => Promise.reject(noLine), 'lost')
  await settle()
  await app.tap('确认')
  expect([await save(() => Promise.resolve([...stored]), 'answered'), app.dialogs()]).toEqual([
    'answered',
    [],
  ])
})

test('an earlier try that arrives while the next one looks for it is not sent again', async () => {
  await save({ name: '李四' }, 'lost')
  let questions = 0
  const fetchLate = () => {
    if (++questions === 2) store({ name: '李四' })
    return fetchAlike({ name: '李四' })
  }
  expect(await adding.add({ name: '李四', phone: '' }, fetchLate, write('answered'))).toHaveProperty('data')
  expect(stored).toHaveLength(2)
})

test('a refusal of the next try does not make the earlier one forgotten', async () => {
  await save({ name: '李四' }, 'lost')
  const refuse = (_: Person, { noteSent }: Arrival) => {
    noteSent?.()
    return Promise.reject(new RequestFailure({ code: 0, msg: '系统繁忙' }, true))
  }
  await adding.add({ name: '李四' }, fetchAlike, refuse).catch(() => undefined)
  // The busy server gets round to it.
  store({ name: '李四' })
  expect(await save({ name: '李四' })).toEqual({ data: stored[1] })
})

test('somebody whose name was refused is asked nothing about the colleague who has taken it', async () => {
  const refuse = (person: Person, { noteSent }: Arrival) => {
    noteSent?.()
    store(person)
    return Promise.reject(new RequestFailure({ code: 0, msg: '该姓名已存在' }, true))
  }
  await adding.add({ name: '李四' }, fetchAlike, refuse).catch(() => undefined)
  expect([await save({ name: '李五' }), app.dialogs()]).toEqual(['answered', []])
})

test('a server that does not tell what is there keeps nobody for longer than a minute', async () => {
  const { fetchNotices } = noticeRequests
  const fetchHeld = async () => (await fetchNotices({ page: 1, page_size: 10, company_id: '1' })).data.list
  const saving = adding.add({ name: '李四' }, fetchHeld, write('answered'))
  const failing = expect(saving).rejects.toThrow('超时')
  await vi.advanceTimersByTimeAsync(MINUTE)
  await failing
  expect([app.hasMask(), app.dialogs().length, stored.length]).toEqual([false, 1, 1])
})

test.each([new TypeError('slice of null'), new RequestFailure({ code: 0, msg: '该部位已被删除' }, true)])(
  'a server that does not tell what is there stops no save: %s',
  async (error) => {
    const fetchNone = () => Promise.reject(error)
    expect(await adding.add({ name: '李四' }, fetchNone, write('answered'))).toBe('answered')
  },
)

test.each(['before', 'after'])('an answer that cannot be read %s a save proves nothing', async (time) => {
  const fetchOdd = () => Promise.reject(new TypeError('name of null'))
  const add = (isOdd: boolean) =>
    adding.add({ name: '李四' }, isOdd ? fetchOdd : fetchAlike, write('unanswered'))
  await add(time === 'before').catch(() => undefined)
  const next = add(time === 'after')
  await settle()
  expect(app.dialogs().join()).toContain('可能已保存')
  await app.tap('不用了')
  expect([await next, stored.length]).toEqual([undefined, 2])
})

test('what was never sent raises no question', async () => {
  const refuse = () => Promise.reject(new Error('another company'))
  await adding.add({ name: '李四' }, fetchAlike, refuse).catch(() => undefined)
  store({ name: '李四' })
  expect(await save({ name: '李四' })).toBe('answered')
})
