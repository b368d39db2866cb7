import { expect, test, vi } from 'vitest'
import { fileAddress, fileName } from './storedFiles'

test.each([
  ['flow/11/http.png', 'https://bucket.test/flow/11/http.png'],
  ['//elsewhere.test/a.png', 'https://bucket.test/elsewhere.test/a.png'],
  ['HTTP://a.test/a.png', 'HTTP://a.test/a.png'],
  ['https://bucket.comflow/11/a.png', 'https://bucket.com/flow/11/a.png'],
  [' javascript:alert(1)//http', ''],
  ['file:///etc/passwd', ''],
])('%s lies at %j', (url, address) => {
  vi.stubGlobal('quenvoroSettings', { ossConfig: { uploadImageUrl: 'https://bucket.test' } })
  expect(fileAddress(url)).toBe(address)
})

test.each([
  ['a.pdf', 'a.pdf'],
  ['a.b', 'a.b.pdf'],
  ['', 'unknown.pdf'],
])('the title %j is logged as %s', (title, name) =>
  expect(fileName({ id: '1', title, type: 'pdf' })).toBe(name),
)
