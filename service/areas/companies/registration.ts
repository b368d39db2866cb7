// Creating and editing companies, and the appeals against one that is registered already.
import type { CompanyAppealForm, CompanyClash, CompanyForm, CompanyInfo, CompanyScale } from '@/server/types'
import { MINUTE } from '../../../src/lib/time.ts'
import {
  object,
  oneOf,
  ownMembership,
  objects,
  Refusal,
  signedInUser,
  text,
  type Answers,
  type Call,
} from '../../call.ts'
import { sendSystemMessage } from '../../post.ts'
import { nextId, type World } from '../../world.ts'
import { companyRecord, isAdministrator, newMember, type Company } from './world.ts'

const SCALES: CompanyScale[] = [
  { id: '1', name: '微型企业', min: 1, max: 20 },
  { id: '2', name: '小型企业', min: 21, max: 100 },
  { id: '3', name: '中型企业', min: 101, max: 500 },
  { id: '4', name: '大型企业', min: 501, max: 9999 },
]

function readPictures(call: Call) {
  return objects(call, 'business_license').map((picture) => {
    const id = oneOf(
      picture,
      'id',
      call.world.files.map((file) => file.id),
    )
    return { id, url: text(picture, 'url') }
  })
}

function readForm(call: Call): CompanyForm {
  const form = {
    name: text(call, 'name'),
    legal_person: text(call, 'legal_person'),
    legal_number: text(call, 'legal_number'),
    credit_code: text(call, 'credit_code'),
    scale_id: oneOf(
      call,
      'scale_id',
      SCALES.map(({ id }) => id),
    ),
    site_data: objects(call, 'site_data').map((level) => ({
      code: text(level, 'code'),
      name: text(level, 'name'),
    })),
    address: text(call, 'address'),
    logo: text(call, 'logo'),
    business_license: readPictures(call),
  }
  if (form.name.length < 3 || form.site_data.length !== 3) throw new Refusal('企业资料不完整')
  return form
}

/** An accepted appeal lets its user pass the company that it was against. */
function refuseIfRegistered(call: Call, form: CompanyForm, own?: Company): void {
  const { world } = call
  const user = signedInUser(call)
  const isWonAgainst = ({ id }: Company) =>
    world.appeals.some(
      ({ userId, record }) => userId === user.id && record.status === 2 && record.dispute_company_id === id,
    )
  const hasSameData = ({ name, registration }: Company) =>
    name === form.name || (form.credit_code !== '' && registration?.credit_code === form.credit_code)
  const other = world.companies.find(
    (company) => company !== own && hasSameData(company) && !isWonAgainst(company),
  )
  if (!other) return

  const masterId = world.memberships.find(
    ({ companyId, isMaster }) => companyId === other.id && isMaster,
  )?.userId
  const master = world.users.find(({ id }) => id === masterId)
  const clash: CompanyClash = {
    id: other.id,
    name: other.name,
    credit_code: other.registration?.credit_code ?? '',
    user_master: master && { name: master.username, phone: master.phone },
  }
  throw new Refusal('该企业已被注册', 0, clash)
}

function companyOf({ name, logo, address, ...registration }: CompanyForm): Omit<Company, 'id'> {
  return {
    name,
    logo,
    address,
    registration,
    isIncomplete: !registration.legal_number || !registration.credit_code,
  }
}

function administeredCompany(call: Call, field: string): Company {
  const membership = ownMembership(call, field)
  const company = call.world.companies.find(({ id }) => id === membership.companyId)
  if (!company || !isAdministrator(membership)) throw new Refusal('仅企业管理员可以操作')
  return company
}

/** Nobody sets up a new company here. So it gets the applications and lists of the first one, and its sample project. */
function setUp(world: World, companyId: string): void {
  const own = { companyId }
  const ofFirst = (held: { companyId: string }) => held.companyId === world.companies[0]?.id
  const copies = <Held extends { companyId: string }>(all: Held[]) =>
    all.filter(ofFirst).map((held) => ({ ...held, ...own }))
  for (const application of copies(world.applications))
    world.applications.push({ ...application, ca_id: nextId(world) })
  world.dictionary.push(...copies(world.dictionary))
  const sample = copies(world.projects).find(({ isExample }) => isExample)
  if (sample) world.projects.push({ ...sample, sn: `XM${companyId}01` })
  world.projectAuthorities.push({ ...own, tab: [], project: [] })
}

/** What the service's staff do with an appeal. */
export function decideAppeal(world: World, id: string, isAccepted: boolean, result: string): void {
  const appeal = world.appeals.find(({ record }) => record.id === id)
  if (!appeal) throw new Error(`There is no appeal ${id}`)
  Object.assign(appeal.record, { status: isAccepted ? 2 : 3, result, update_time: world.now() })
  const next = isAccepted
    ? { title: '完成注册', url: '/pages/home/companySetQuick' }
    : { title: '再次申诉', url: '/pages/home/companyAppealAgain' }
  sendSystemMessage(world, appeal.userId, {
    title: '申诉结果',
    content: `您对【${appeal.record.register_info.name}】的申诉${isAccepted ? '已通过' : '被驳回'}。`,
    skip_id: id,
    url: [{ title: '查看申诉', url: '/pages/home/companyAppeal' }, next],
  })
}

export const registrationAnswers: Answers = {
  'GET /api/scale/lists'(call) {
    signedInUser(call)
    return { data: SCALES }
  },

  'GET /api/company/info'(call) {
    const company = administeredCompany(call, 'cid')
    const { site_data: [province, city, area] = [], scale_id = '', ...rest } = company.registration ?? {}
    const data: CompanyInfo = {
      ...companyRecord(company),
      ...rest,
      scale: { scale_id },
      province: province?.name,
      province_code: province?.code,
      city: city?.name,
      city_code: city?.code,
      area: area?.name,
      area_code: area?.code,
    }
    return { data }
  },

  'POST /api/company/add'(call) {
    const { world } = call
    const user = signedInUser(call)
    const form = readForm(call)
    oneOf(call, 'id', [undefined])
    refuseIfRegistered(call, form)
    const company = { id: nextId(world), ...companyOf(form) }
    world.companies.push(company)
    setUp(world, company.id)
    world.memberships.push(newMember(user.id, company.id, { isMaster: true }))
    user.currentCompanyId ||= company.id
    return {
      msg: '创建成功',
      data: { ...companyRecord(company), is_default: user.currentCompanyId === company.id },
    }
  },

  'POST /api/company/update'(call) {
    const company = administeredCompany(call, 'id')
    const form = readForm(call)
    refuseIfRegistered(call, form, company)
    Object.assign(company, companyOf(form))
    return { msg: '修改成功' }
  },

  'POST /api/company/appeal'(call) {
    const { world } = call
    const user = signedInUser(call)
    for (const name of ['id', 'appeal_id', 'status', 'result']) oneOf(call, name, [undefined])
    const info = object(call, 'register_info')
    object(info, 'showText')
    const form: CompanyAppealForm = {
      appeal_name: text(call, 'appeal_name'),
      appeal_phone: text(call, 'appeal_phone'),
      dispute_company_id: oneOf(
        call,
        'dispute_company_id',
        world.companies.map(({ id }) => id),
      ),
      business_license: readPictures(call),
      register_info: info.fields as unknown as CompanyAppealForm['register_info'],
    }
    if (form.business_license.length === 0) throw new Refusal('请上传营业执照')

    // Appeals are counted apart from companies, so one's id may well be the other's.
    const id = String(11 + world.appeals.length)
    const now = world.now()
    const record = { ...form, id, appeal_id: id, status: 0, result: '', create_time: now, update_time: now }
    world.appeals.push({ userId: user.id, record })
    sendSystemMessage(world, user.id, {
      title: '申诉已受理',
      content: `您对【${form.register_info.name}】的申诉已提交，我们会尽快处理。`,
      skip_id: id,
      url: [{ title: '查看进度', url: '/pages/home/companyAppeal' }],
    })
    return { msg: '提交成功' }
  },

  'GET /api/company/getAppealInfo'(call) {
    const user = signedInUser(call)
    const id = text(call, 'id')
    const appeal = call.world.appeals.find(({ userId, record }) => userId === user.id && record.id === id)
    if (!appeal) throw new Refusal('申诉不存在')
    // Nobody decides appeals here. So after a minute, a user's first one is refused, and the next ones are accepted.
    const { status, create_time = 0 } = appeal.record
    if (status === 0 && call.world.now() - create_time > MINUTE) {
      const isFirst = call.world.appeals.find(({ userId }) => userId === user.id) === appeal
      decideAppeal(call.world, id, !isFirst, isFirst ? '营业执照上的公章不清晰' : '')
    }
    return { data: appeal.record }
  },
}
