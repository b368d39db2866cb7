// The demonstration world. Its people and companies are made up.
import { DAY } from '../../src/lib/time.ts'
import { createBucket } from '../bucket/bucket.ts'
import { newUser, type Company, type Membership, type User, type World } from '../world.ts'
import { seedApplications } from './applications.ts'
import { seedBasics } from './basics.ts'
import { seedBanners, seedVideos } from './home.ts'
import { seedMessages } from './messages.ts'
import { seedRecords } from './records.ts'
import { seedRequests } from './requests.ts'
import { systemTexts } from './systemTexts.ts'

export const DEMO_PASSWORD = 'Demo12345'
export const DEMO_CONSOLE_CODE = 'demo-console'
export const DEMO_CONSOLE_FIELD = { company_id: '11', uid: '101', sign: 'demo-upload', key: 'fujian' }

export const DEMO_PEOPLE = {
  master: {
    id: '101',
    phone: '13800000001',
    username: '周建国',
    note: 'master of 青岭建设, member of 澄江市政',
  },
  manager: { id: '102', phone: '13800000002', username: '林晓雯', note: 'manager of 青岭建设' },
  foreman: { id: '103', phone: '13800000003', username: '赵铁柱', note: 'member of 青岭建设' },
  storekeeper: {
    id: '104',
    phone: '13800000004',
    username: '孙丽华',
    note: 'member of 青岭建设, SMS code only',
  },
  otherMaster: { id: '105', phone: '13800000005', username: '陈海峰', note: 'master of 澄江市政' },
  newcomer: { id: '106', phone: '13800000006', username: '何小川', note: 'no company' },
}

const QINGLING: Company = {
  id: '11',
  name: '青岭建设工程有限公司',
  logo: '',
  address: '浙江省杭州市余杭区云杉路88号',
  isIncomplete: false,
  registration: {
    legal_person: '周建国',
    legal_number: '330110197003150010',
    credit_code: '91330110MA00000011',
    scale_id: '3',
    site_data: [
      { code: '330000', name: '浙江省' },
      { code: '330100', name: '杭州市' },
      { code: '330110', name: '余杭区' },
    ],
    business_license: [],
  },
}

const CHENGJIANG: Company = {
  id: '12',
  name: '澄江市政工程有限公司',
  logo: '',
  address: '江苏省苏州市吴中区望湖大道216号',
  isIncomplete: true,
}

function seedMemberships(): Membership[] {
  const { master, manager, foreman, storekeeper, otherMaster } = DEMO_PEOPLE
  const rows = [
    [master, QINGLING, 'master', '总经办', '总经理'],
    [manager, QINGLING, 'manager', '财务部', '财务经理'],
    [foreman, QINGLING, 'member', '工程部', '施工员'],
    [storekeeper, QINGLING, 'member', '物资部', '材料员'],
    [otherMaster, CHENGJIANG, 'master', '总经办', '总经理'],
    [master, CHENGJIANG, 'member', '工程部', '技术顾问'],
  ] as const
  return rows.map(([user, company, role, department, job]) => ({
    userId: user.id,
    companyId: company.id,
    role,
    department,
    job,
  }))
}

/** Only the newcomer is shown around. */
const SEEN_GUIDES = (['mainIndex', 'mainWorkbench', 'mainMine'] as const).map((guide_name) => ({
  device: 'seed',
  guide_type: 'common' as const,
  guide_name,
}))

export function createWorld(): World {
  const memberships = seedMemberships()
  const users = Object.values(DEMO_PEOPLE).map(({ id, phone, username }): User => ({
    ...newUser({ id, phone, username, password: id === DEMO_PEOPLE.storekeeper.id ? '' : DEMO_PASSWORD }),
    currentCompanyId: memberships.find(({ userId }) => userId === id)?.companyId ?? '',
    guideLogs: id === DEMO_PEOPLE.newcomer.id ? [] : [...SEEN_GUIDES],
  }))
  const world: World = {
    lastId: 1000,
    users,
    companies: [{ ...QINGLING }, { ...CHENGJIANG }],
    memberships,
    joinRequests: [],
    appeals: [],
    messages: [],
    systemMessages: [],
    banners: seedBanners(),
    videos: seedVideos(),
    applications: [],
    commonApplications: [],
    rightRequests: [],
    reportRequests: [],
    records: [],
    recycled: [],
    departments: [],
    projects: [],
    dictionary: [],
    relations: [],
    consoleFields: [{ ...DEMO_CONSOLE_FIELD, fileIds: [] }],
    outsideAccounts: [
      { id: '1', type: 'ding', openid: 'demo-ding', nickname: '赵铁柱', userId: DEMO_PEOPLE.foreman.id },
    ],
    picksNextCompany: true,
    appVersions: [{ version: '1.3.6', url: 'https://example.com/quenvoro', contents: '优化使用体验' }],
    systemTexts: { ...systemTexts },
    files: [],
    bucket: createBucket(),
    sessions: new Map(),
    sockets: new Set(),
    tokenLife: 30 * DAY,
    smsCodes: new Map(),
    verifiedPhones: new Map(),
    consoleCodes: new Map([
      [DEMO_CONSOLE_CODE, { endsAt: Date.now() + DAY }],
      ['demo-expired', { endsAt: 0 }],
    ]),
    sendSms: (phone, code) => console.log(`  SMS to ${phone}: 【Quenvoro】您的验证码是 ${code}`),
  }
  seedApplications(world)
  seedMessages(world)
  seedBasics(world, QINGLING.id)
  seedRecords(world)
  seedRequests(world, QINGLING.id)
  return world
}

/** What a developer needs to sign in. */
export function describeAccounts(): string {
  const people = Object.values(DEMO_PEOPLE).map(
    ({ phone, username, note }) => `    ${phone}  ${username}  ${note}`,
  )
  return [
    '',
    `  Demonstration accounts (password ${DEMO_PASSWORD}; SMS codes are printed here):`,
    ...people,
    `  PC console codes to scan: /service/console/${DEMO_CONSOLE_CODE} (works once), /service/console/demo-expired`,
    `  Upload for the PC console: /#/pages/custom/throughPCfile?${new URLSearchParams(DEMO_CONSOLE_FIELD).toString()}`,
    '',
  ].join('\n')
}
