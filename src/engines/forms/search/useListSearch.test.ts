import { expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { field } from '../model/samples'
import { useListSearch } from './useListSearch'

test('a page brings criteria of its own, leaves one out for a time, and words the chips', () => {
  const startOver = vi.fn()
  const grouping = ref('')
  const search = useListSearch(startOver, {
    fields: [field('Textbox', 'seller'), field('Textbox', 'project'), field('Data', 'date')],
    isLeftOut: (field_id) => field_id === grouping.value,
    chipText: ({ field, value }) => (field.element === 'Data' ? `${value} 起` : undefined),
  })
  const shown = () => ({
    offered: search.criteria.map(({ field_id }) => field_id),
    asked: Object.keys(search.value ?? {}),
    chips: search.chips.map(({ text }) => text),
  })
  search.searchFor({ seller: '宏达', date: '2026-05-01' })
  expect(shown()).toEqual({
    offered: ['seller', 'project', 'date'],
    asked: ['seller', 'date'],
    chips: ['宏达', '2026-05-01 起'],
  })

  grouping.value = 'seller'
  expect(shown()).toEqual({ offered: ['project', 'date'], asked: ['date'], chips: ['2026-05-01 起'] })
  grouping.value = ''
  expect(shown().chips).toContain('宏达')

  search.searchFor({ project: '管廊' })
  expect([shown().chips, startOver.mock.calls.length]).toEqual([['管廊'], 0])
})
