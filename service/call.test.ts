// @vitest-environment node
import { expect, test } from 'vitest'
import { file, object, objects, oneOf, readCall, text, texts, wholeNumber, type Call } from './call.ts'
import { createWorld } from './createWorld.ts'

const SENT = { name: '12', size: 3, ids: ['1', '2'], rows: [{ id: '7', size: 3 }], filter: { ids: ['8'] } }

const read = (call: Call) => ({
  name: text(call, 'name'),
  size: oneOf(call, 'size', [1, 3]),
  ids: texts(call, 'ids'),
  rows: objects(call, 'rows').map((row) => ({ id: text(row, 'id'), size: wholeNumber(row, 'size', 1) })),
  filter: { ids: texts(object(call, 'filter'), 'ids') },
})

/** As the phones write what is no text. */
const written = Object.entries(SENT).map(([name, value]): [string, string] => [
  name,
  typeof value === 'string' ? value : JSON.stringify(value),
])

function formOf(fields: [string, string | File][]): FormData {
  const form = new FormData()
  for (const [name, value] of fields) form.append(name, value)
  return form
}

const callWith = (init: RequestInit, query = '') =>
  readCall(createWorld(), new Request(`http://service/?${query}`, init))

test.each([
  ['a query', () => callWith({}, new URLSearchParams(written).toString())],
  ['a form', () => callWith({ method: 'POST', body: formOf(written) })],
  ['a body', () => callWith({ method: 'POST', body: JSON.stringify(SENT) })],
])('%s is read alike', async (_kind, call) => {
  expect(read(await call())).toEqual(SENT)
})

test('an id is read in either form, whatever holds it', async () => {
  const sent = { id: 7, user_ids: [1, '2'], node: { workNo: 5, size: 3 } }
  for (const call of [
    await callWith({ method: 'POST', body: JSON.stringify(sent) }),
    await callWith({}, `id=7&user_ids=[1,"2"]&node=${JSON.stringify(sent.node)}`),
  ]) {
    expect([text(call, 'id'), texts(call, 'user_ids')]).toEqual(['7', ['1', '2']])
    expect(object(call, 'node').fields).toEqual({ workNo: '5', size: 3 })
  }
})

test('what is written as a text is refused in a body, and what is no text or no file everywhere', async () => {
  const inBody = await callWith({ method: 'POST', body: JSON.stringify(Object.fromEntries(written)) })
  const inForm = await callWith({
    method: 'POST',
    body: formOf([
      ['file', new File(['12345'], 'a.png')],
      ['names', '["1",2]'],
    ]),
  })
  for (const refused of [
    () => oneOf(inBody, 'size', [3]),
    () => texts(inBody, 'ids'),
    () => objects(inBody, 'rows'),
    () => object(inBody, 'filter'),
    () => texts(inForm, 'names'),
    () => text(inForm, 'file'),
    () => file(inForm, 'names'),
  ])
    expect(refused).toThrow('不正确')
  expect(file(inForm, 'file')).toMatchObject({ name: 'a.png', size: 5 })
})
