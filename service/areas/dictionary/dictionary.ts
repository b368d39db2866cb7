import type { DictItem, RelationList } from '@/server/types'
import {
  caller,
  ownMembership,
  paged,
  Refusal,
  signedInUser,
  text,
  type Answers,
  type Call,
} from '../../call.ts'
import { nextId } from '../../world.ts'
import { RELATION_COLUMNS } from './seed.ts'

function dictionaryOf(call: Call, companyId: string): DictItem[] {
  const type = text(call, 'dict_type')
  return call.world.dictionary
    .filter((entry) => entry.companyId === companyId && entry.dict_type === type)
    .map(({ dict_label, dict_type }, index) => ({ dict_label, dict_type, dict_value: String(index + 1) }))
}

function relationOf(call: Call) {
  const { companyId } = ownMembership(call, 'company_id')
  const relation_id = text(call, 'relation_id')
  const columns = RELATION_COLUMNS[relation_id]
  if (!Array.isArray(columns)) throw new Refusal('基础数据不存在')
  const rows = call.world.relations.filter(
    (held) => held.companyId === companyId && held.relation_id === relation_id,
  )
  return { companyId, relation_id, columns, rows }
}

export const dictionaryAnswers: Answers = {
  'GET /api/dict/list': (call) => ({ data: dictionaryOf(call, signedInUser(call).currentCompanyId) }),

  // For suppliers, who have no account.
  'GET /api/dict_h5/list': (call) => ({ data: dictionaryOf(call, text(call, 'company_id')) }),

  'POST /api/dict/add'(call) {
    const companyId = signedInUser(call).currentCompanyId
    const dict_label = text(call, 'dict_label')
    if (dictionaryOf(call, companyId).some((item) => item.dict_label === dict_label))
      throw new Refusal('该选项已存在')
    call.world.dictionary.push({ companyId, dict_type: text(call, 'dict_type'), dict_label })
    return { msg: '添加成功' }
  },

  'POST /api/relation/common'(call) {
    const { columns, rows } = relationOf(call)
    const found = rows.filter(({ values }) => Object.values(values).join(' ').includes(text(call, 'keyword')))
    const list = paged(call, found).list.map(({ id, values }) => [
      ...columns.map(({ key, title }) => ({ key, title, value: values[key] })),
      { key: 'id', title: '', value: id },
    ])
    return { data: { data: { list, total: found.length }, config: columns } satisfies RelationList }
  },

  'POST /api/relation/save'(call) {
    caller(call)
    const { companyId, relation_id, columns, rows } = relationOf(call)
    const values = Object.fromEntries(columns.map(({ key }) => [key, text(call, key)]))
    const [{ key } = { key: 'name' }] = columns
    if (rows.some((row) => row.values[key] === values[key])) throw new Refusal('该名称已存在')
    call.world.relations.unshift({ id: nextId(call.world), companyId, relation_id, values })
    return { msg: '保存成功' }
  },

  // The cost subjects of a payee.
  'GET /api/relation/select'(call) {
    const { companyId } = ownMembership(call, 'company_id')
    const payee = text(call, 'payee')
    const found = call.world.relations.find(
      (held) => held.companyId === companyId && held.values.name === payee,
    )
    return { data: [found?.values.purchase_type ?? []].flat() }
  },
}
