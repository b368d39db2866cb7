import { expect, test } from 'vitest'
import type { Field, FormField } from '@/server'
import { editedTable, type Materials } from './materials'

const column = (element: string, field_sign: string) =>
  ({ element, id: `f_${field_sign}`, field_sign, title: field_sign, status: '1' }) as FormField

test('the row editor begins with the picker, and no column asks the server as a member would', () => {
  const header = [
    { ...column('Textbox', 'bianhao'), isVerify: true, fromId: 'source_number' },
    column('Think', 'cailiao'),
    column('Affiliated', 'xuanzecailiao'),
    column('File', 'hegezheng'),
    column('Choice', 'fenlei'),
  ]
  const materials = {
    ...column('List', 'qingdan'),
    listData: { header, rowData: [] },
  } as unknown as Materials
  const edited = editedTable(materials, [{ cailiao: '水泥' }]).listData.header
  const [picker, ...columns] = edited as [Field<'Affiliated'>, ...FormField[]]
  expect(picker).toMatchObject({ element: 'Affiliated', h5option: { information: [{ cailiao: '水泥' }] } })
  expect(picker.relevance?.map(({ val }) => val)).toEqual(['bianhao', 'cailiao', 'hegezheng', 'fenlei'])
  expect(columns).toMatchObject([
    { element: 'Textbox', isVerify: false, fromId: undefined },
    { element: 'Textbox' },
    { element: 'File', status: '0' },
    { element: 'Choice', status: '1' },
  ])
})
