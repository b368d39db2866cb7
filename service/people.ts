// The demonstration's people, and where they stand in its two companies. All are made up.
import type { Membership } from './areas/companies/world.ts'

export const DEMO_PASSWORD = 'Demo12345'

export const [QINGLING, CHENGJIANG] = ['11', '12'] as const

/** Each company has these jobs and roles. */
export const JOBS = {
  总经理: '301',
  财务经理: '302',
  项目经理: '303',
  施工员: '304',
  材料员: '305',
  资料员: '306',
  工长: '307',
  测量员: '308',
  技术顾问: '309',
}

export type JobName = keyof typeof JOBS

export const ROLES = { 管理员: '401', 项目负责人: '402', 财务人员: '403', 员工: '404' }

/** What somebody may be on a building site. */
export const PROJECT_ROLES = {
  项目经理: '501',
  技术负责人: '502',
  施工员: '503',
  质检员: '504',
  安全员: '505',
  资料员: '506',
}

/** Each company has these departments too. An id continues that of the department above, or the company's. */
export const DEPARTMENTS = {
  总经办: '01',
  财务部: '02',
  物资部: '03',
  工程部: '04',
  云杉路项目部: '0401',
  土建一组: '040101',
  安全质量部: '05',
}

type Place = Omit<Membership, 'userId'>

function at(
  companyId: string,
  department: keyof typeof DEPARTMENTS,
  jobs: JobName[],
  roles: (keyof typeof ROLES)[] = [],
): Place {
  return {
    companyId,
    departmentId: companyId + DEPARTMENTS[department],
    jobIds: jobs.map((name) => JOBS[name]),
    roleIds: roles.map((name) => ROLES[name]),
  }
}

const master = (place: Place): Place => ({ ...place, isMaster: true })

function person(id: string, phone: string, username: string, ...places: Place[]) {
  return { id, phone, username, memberships: places.map((place): Membership => ({ ...place, userId: id })) }
}

// prettier-ignore
export const DEMO_PEOPLE = {
  master: person('101', '13800000001', '周建国', master(at(QINGLING, '总经办', ['总经理'])), at(CHENGJIANG, '工程部', ['技术顾问'])),
  manager: person('102', '13800000002', '林晓雯', at(QINGLING, '财务部', ['财务经理'], ['管理员', '财务人员'])),
  foreman: person('103', '13800000003', '赵铁柱', at(QINGLING, '工程部', ['施工员'], ['员工'])),
  /** Has no password, and signs in by SMS. */
  storekeeper: person('104', '13800000004', '孙丽华', at(QINGLING, '物资部', ['材料员'], ['员工'])),
  otherMaster: person('105', '13800000005', '陈海峰', master(at(CHENGJIANG, '总经办', ['总经理']))),
  /** Has no company. */
  newcomer: person('106', '13800000006', '何小川'),
  projectHead: person('201', '13900003001', '吴志强', at(QINGLING, '云杉路项目部', ['项目经理', '施工员'], ['项目负责人'])),
  clerk: person('202', '13900003002', '郑文静', at(QINGLING, '云杉路项目部', ['资料员'], ['员工'])),
  ganger: person('203', '13900003003', '马永福', at(QINGLING, '土建一组', ['工长'])),
  surveyor: person('204', '13900003004', '黄志明', at(QINGLING, '土建一组', ['测量员'])),
}
