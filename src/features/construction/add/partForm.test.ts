import { expect, test } from 'vitest'
import { canChangeName, draftFault, NAME_FIELDS, newDraft, optionsOf, takeName } from './partForm'

const unit = (area_second: string, ...area_third: string[]) => ({ area_second, area_third })
const start = () =>
  newDraft({
    hasParts: true,
    buildings: [
      { area_name: '1栋', area_second: [unit('一单元', '1楼', '2楼')] },
      { area_name: '2栋', area_second: [] },
    ],
    types: ['A户型'],
    templateType: 'residence',
  })

test('only a name that was added is changed, and whatever the server has stays', () => {
  const draft = start()
  takeName(draft, 'area_name', '5栋')
  expect(canChangeName(draft, 'area_name')).toBe(true)
  takeName(draft, 'area_name', '6栋')
  expect(optionsOf(draft, 'area_name')).toEqual(['1栋', '2栋', '6栋'])
  takeName(draft, 'area_second', '一单元')
  takeName(draft, 'area_name', '5栋')
  // The next rooms of that building are in the same unit.
  expect(optionsOf(draft, 'area_second')).toEqual(['一单元'])

  draft.names.area_name = '1栋'
  expect(canChangeName(draft, 'area_name')).toBe(false)
  takeName(draft, 'area_type', 'A户型')
  expect(canChangeName(draft, 'area_type')).toBe(false)
  takeName(draft, 'area_third', '3楼')
  takeName(draft, 'area_third', '2楼')
  expect(optionsOf(draft, 'area_third')).toEqual(['1楼', '2楼'])
  expect(optionsOf(draft, 'area_type')).toEqual(['A户型'])
})

test('the first name that is missing is asked for', () => {
  const draft = start()
  const fault = () => draftFault(draft, NAME_FIELDS.residence)
  expect(fault()).toBe('请先输入房间名称')
  draft.names.area_four = '301室'
  expect(fault()).toBe('请先选择所属楼栋')
  Object.assign(draft.names, { area_name: ' ', area_second: '一单元', area_third: '1楼' })
  expect(fault()).toBe('请先选择所属楼栋')
  draft.names.area_name = '1栋'
  expect(fault()).toBeUndefined()
})
