import { expect, test, vi } from 'vitest'
import { storage } from './storage'

test('a value that cannot be read is absent', () => {
  // Tests that ran before may have filled the storage, which then keeps values by itself.
  storage.remove('project_sn')
  localStorage.setItem('project_sn', '{"title":')
  expect(storage.get('project_sn')).toBeUndefined()
})

test('a full storage keeps the new value until the app ends, and drops the old one', () => {
  storage.set('project_sn', { title: '旧', sn: '1' })
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  storage.set('project_sn', { title: '新', sn: '2' })
  expect(storage.get('project_sn')?.sn).toBe('2')
  expect(localStorage.getItem('project_sn')).toBeNull()

  storage.removeWhere((key) => key.startsWith('project'))
  expect(storage.get('project_sn')).toBeUndefined()
})

test('what was entered finds room in a storage that is full of messages', () => {
  // Here, a storage takes five million letters.
  localStorage.setItem('kwClass11', '信'.repeat(4_999_900))
  storage.set('project_sn', { title: '新'.repeat(100), sn: '2' })
  expect(Object.keys(localStorage)).toEqual(['project_sn'])
})
