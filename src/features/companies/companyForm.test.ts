import { expect, test } from 'vitest'
import type { CompanyForm } from '@/server'
import { firstFault, formOf, showTextOf } from './companyForm'

const SCALES = [
  { id: '1', name: '小型', min: 1, max: 20 },
  { id: '2', name: '大型', min: 21, max: 99 },
]
const STORED = formOf(
  {
    name: '青岭建',
    legal_person: '周某',
    legal_number: '33011020000229001x',
    credit_code: '91330110MA00000011',
    scale: { scale_id: '2' },
    province: '广东省',
    province_code: '44',
    city: '东莞市',
    city_code: '4419',
    address: '某路',
  },
  SCALES,
)

test('a stored company reads with its own scale, and keeps an empty third level', () => {
  expect(showTextOf(STORED, SCALES)).toMatchObject({
    scale_id: '大型(21人~99人)',
    site_data: '广东省-东莞市',
  })
  expect(STORED.site_data[2]).toEqual({ code: '', name: '' })
})

const NAME = '企业名称长度必须为3-20个字符'

test.each([
  // change, fault of a new company, fault of an edited one
  [{}, undefined, undefined],
  [{ name: '青岭', address: '' }, NAME, NAME],
  [{ name: '青'.repeat(21) }, NAME, NAME],
  [{ legal_number: '' }, undefined, '请填写法人身份证号'],
  [{ legal_number: '330110190002290011' }, undefined, '身份证号码不合法'],
  [{ credit_code: '91330110MO00000011' }, undefined, '营业执照信用码不合法'],
  [{ scale_id: formOf({}, []).scale_id }, '请填写公司规模', '请填写公司规模'],
  [{ site_data: [] }, '请选择公司地址', '请选择公司地址'],
] satisfies [Partial<CompanyForm>, unknown, unknown][])('%j', (change, whenNew, whenEdited) => {
  expect([true, false].map((isNew) => firstFault({ ...STORED, ...change }, isNew))).toEqual([
    whenNew,
    whenEdited,
  ])
})
