import type { AddressEntry, AssociationList, BringbackResult, DictItem, RelationList } from '@/server/types'
import { caller, ownMembership, paged, Refusal, signedInUser, text, type Area, type Call } from '../call.ts'
import { applicationOf, listConfig, recordsOf, searchRecords } from '../savedRecords.ts'
import { RELATION_COLUMNS } from '../seed/basics.ts'
import type { World } from '../world.ts'

function dictionaryOf(call: Call, companyId: string): DictItem[] {
  const type = text(call, 'dict_type')
  return call.world.dictionary
    .filter((entry) => entry.companyId === companyId && entry.dict_type === type)
    .map(({ dict_label, dict_type }, index) => ({ dict_label, dict_type, dict_value: String(index + 1) }))
}

function relationOf(call: Call) {
  const [{ companyId }, relation_id] = [ownMembership(call, 'company_id'), text(call, 'relation_id')]
  const columns = RELATION_COLUMNS[relation_id]
  if (!Array.isArray(columns)) throw new Refusal('基础数据不存在')
  const rows = call.world.relations.filter(
    (held) => held.companyId === companyId && held.relation_id === relation_id,
  )
  return { companyId, relation_id, columns, rows }
}

/** The departments under one, then its people. Whoever has no known department stands at the top. */
function addressBook(world: World, companyId: string, hasPeople: boolean): AddressEntry[] {
  const departments = world.departments.filter((held) => held.companyId === companyId)
  const users = new Map(world.users.map((user) => [user.id, user]))
  const members = hasPeople ? world.memberships.filter((held) => held.companyId === companyId) : []

  function level(depart_id?: string): AddressEntry[] {
    const below = departments.filter(({ parentId }) => parentId === depart_id)
    const people = members.filter(
      ({ department }) => departments.find(({ name }) => name === department)?.id === depart_id,
    )
    return [
      ...below.map(({ id, name }) => ({ id, depart_id: id, depart_name: name, child: level(id) })),
      ...people.map(({ userId: id, job: post }) => {
        const { username = '', avatar } = users.get(id) ?? {}
        return { id, user_id: id, username, avatar, post, depart_id }
      }),
    ]
  }
  return level()
}

function projectSource(call: Call, companyId: string): BringbackResult {
  const projects = call.world.projects
    .filter((held) => held.companyId === companyId && held.title.includes(text(call, 'keyword')))
    .map(({ sn, title, client, amount, isSettled }) => ({
      project_sn: sn,
      xiangmumingcheng: title,
      jianshedanwei: client,
      hetongzongjine: amount,
      ...(isSettled && { balance: true, balance_title: '该项目已结算，是否继续选择？' }),
    }))
  const head = [
    { back_value: 'xiangmumingcheng', back_label: '项目名称', line: 1 },
    { back_value: 'jianshedanwei', back_label: '建设单位', line: 1 },
    { back_value: 'project_sn', back_label: '项目编号' },
  ]
  return { head, content: { list: paged(call, projects).list, total: projects.length } }
}

export const pickersArea: Area = {
  'GET /api/dict/list': (call) => ({ data: dictionaryOf(call, signedInUser(call).currentCompanyId) }),

  // For suppliers, who have no account.
  'GET /api/dict_h5/list': (call) => ({ data: dictionaryOf(call, text(call, 'company_id')) }),

  'POST /api/dict/add'(call) {
    const [companyId, dict_label] = [signedInUser(call).currentCompanyId, text(call, 'dict_label')]
    if (dictionaryOf(call, companyId).some((item) => item.dict_label === dict_label))
      throw new Refusal('该选项已存在')
    call.world.dictionary.push({ companyId, dict_type: text(call, 'dict_type'), dict_label })
    return { msg: '添加成功' }
  },

  'POST /api/relation/common'(call) {
    const { columns, rows } = relationOf(call)
    const found = rows.filter(({ values }) => Object.values(values).join(' ').includes(text(call, 'keyword')))
    const list = paged(call, found).list.map(({ values }) =>
      columns.map(({ key, title }) => ({ key, title, value: values[key] })),
    )
    return { data: { data: { list, total: found.length }, config: columns } satisfies RelationList }
  },

  'POST /api/relation/save'(call) {
    caller(call)
    const { companyId, relation_id, columns, rows } = relationOf(call)
    const values = Object.fromEntries(columns.map(({ key }) => [key, text(call, key)]))
    if (rows.some((row) => row.values.name === values.name)) throw new Refusal('该名称已存在')
    call.world.relations.unshift({ companyId, relation_id, values })
    return { msg: '保存成功' }
  },

  // The cost subjects of a payee.
  'GET /api/relation/select'(call) {
    const [{ companyId }, payee] = [ownMembership(call, 'company_id'), text(call, 'payee')]
    const found = call.world.relations.find(
      (held) => held.companyId === companyId && held.values.name === payee,
    )
    return { data: [found?.values.purchase_type ?? []].flat() }
  },

  'POST /api/form/link'(call) {
    ownMembership(call, 'company_id')
    const application = applicationOf(call, 'target', 'app_id')
    const linkable = searchRecords(call, application)
      .filter(({ status }) => status !== 10)
      .map((entry) => ({ ...entry, status: entry.status === 100 ? '1' : '0' }))
    const config = listConfig(application)
    // Here a label stands between the marks by itself.
    const field_vice_show = config.head.field_vice_show?.replace(/([^\s：]+)：#\S+/g, '#$1#')
    return {
      data: {
        content: paged(call, linkable, 10),
        config: { ...config, head: { ...config.head, field_vice_show } },
      } satisfies AssociationList,
    }
  },

  'POST /api/form/detail'(call) {
    ownMembership(call, 'company_id')
    const [table, sign, value] = [text(call, 'link_table'), text(call, 'link_sign'), text(call, 'link_value')]
    const linked = recordsOf(call.world, applicationOf(call, 'target', 'app_id')).filter(
      ({ id, main }) => (sign === 'id' ? id : main[sign]) === value,
    )
    return { data: linked.flatMap(({ tables }) => tables[table] ?? []) }
  },

  'POST /api/memCompany/getMem': (call) => ({
    data: addressBook(call.world, ownMembership(call, 'company_id').companyId, true),
  }),

  'POST /api/systemBack/back'(call) {
    const [{ companyId }, source] = [caller(call), text(call, 'back_sign')]
    if (source === 'project_data') return { data: projectSource(call, companyId) }
    if (source !== 'user' && source !== 'depart') throw new Refusal('带回来源不存在')
    return { data: addressBook(call.world, companyId, source === 'user') }
  },
}
