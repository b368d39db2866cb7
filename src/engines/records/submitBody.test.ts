import { expect, test } from 'vitest'
import { field, file, list } from '@/engines/forms/model/samples'
import { applicationSubmitBody, fromDetail } from './submitBody'

const ids = { company_id: '11', uid: '7', ca_id: '5' }
const listKeys = { laowu: 'labor', datePlan: 'month' }

test('values go out flat, and rows under the keys of their application, from where they come back', () => {
  const [rows, plan] = [[{ id: '1', pk_id: '1', xiaoji: '5' }], [{ kemu: '一月', jihuajine: '6' }]]
  const fields = [
    field('Caption', 'jibenxinxi'),
    field('Money', 'yusuanjine'),
    field('Choice', 'leixing', { type: 'multiple', value: ['甲', '乙'] }),
    field('File', 'fujian', { value: [file('3')] }),
    field('Textbox', 'kaihuhang', { field_sign_as: 'bank', value: '工行' }),
    list('laowu', [field('Money', 'xiaoji')], rows),
    field('slot', 'datePlan', { value: plan }),
  ]
  const body = applicationSubmitBody({ ...ids, id: '9', expedite_status: 1, fields }, listKeys)
  const values = { yusuanjine: '0', leixing: '甲,乙', fujian: ['3'], bank: '工行' }
  const detail = { labor: rows, month: plan }
  expect(body).toEqual({ ca_id: '5', id: '9', expedite_status: 1, detail, ...values })

  expect(fromDetail({ main: values, detail }, listKeys)).toMatchObject({
    laowu: rows,
    main: { yusuanjine: '0', datePlan: plan },
  })
})
