import { CHENGJIANG, DEMO_PEOPLE, DEPARTMENTS, QINGLING } from '../../people.ts'
import { nextId, type World } from '../../world.ts'
import { askToJoin } from './joinRequests.ts'
import type { Company } from './world.ts'

const COMPANIES: Company[] = [
  {
    id: QINGLING,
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
  },
  {
    id: CHENGJIANG,
    name: '澄江市政工程有限公司',
    logo: '',
    address: '江苏省苏州市吴中区望湖大道216号',
    isIncomplete: true,
  },
]

export function seedCompanies(world: World): void {
  world.companies.push(...structuredClone(COMPANIES))
  world.memberships.push(
    ...structuredClone(Object.values(DEMO_PEOPLE).flatMap(({ memberships }) => memberships)),
  )
  for (const { id: companyId } of COMPANIES) {
    for (const [name, number] of Object.entries(DEPARTMENTS)) {
      const above = companyId + number.slice(0, -2)
      const parentId = above === companyId ? undefined : above
      world.departments.push({ id: companyId + number, companyId, name, parentId })
    }
  }

  const { surveyor, newcomer, projectHead } = DEMO_PEOPLE
  const by = ({ id: userId, username }: { id: string; username: string }) => ({
    id: nextId(world),
    userId,
    companyId: QINGLING,
    username,
  })
  world.joinRequests.push({
    ...by(surveyor),
    reason: '土建一组测量员',
    inviter: projectHead.username,
    status: 2,
  })
  askToJoin(world, { ...by(newcomer), reason: '新入职的测量员', status: 1 })
}
