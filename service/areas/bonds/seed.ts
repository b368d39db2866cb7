import { DAY, getLocalTime, HOUR, SECOND } from '../../../src/lib/time.ts'
import { DEMO_PEOPLE, QINGLING } from '../../people.ts'
import { contractFacts } from '../projects/contracts.ts'
import { addDictionaries } from '../dictionary/seed.ts'
import { addRecord, type Story } from '../records/seed.ts'
import type { World } from '../../world.ts'
import { BOND } from './forms.ts'

const { manager, foreman, projectHead } = DEMO_PEOPLE

const DICTIONARIES = {
  bond_type: '投标保证金 履约保证金 质量保证金 安全保证金 其它保证金',
  sys_pay_type: '现金 转账 支票 承兑 其他',
}

type BondValues = { bzjlx: string; bzjje: string } & Record<string, unknown>

/** A bond for the project at `place` among the company's. */
export function bondOf(world: World, place: number, values: BondValues, own: Partial<Story> = {}): Story {
  const project = world.projects.filter(({ companyId }) => companyId === QINGLING)[place]
  if (!project) throw new Error(`There is no project ${place}`)
  const { bank_account, bank_name, xiangmuguishu, ...facts } = contractFacts(project)
  const main = {
    ...facts,
    xiangmumingcheng: project.title,
    project_sn: project.sn,
    dengjiriqi: getLocalTime((Date.now() - (own.age ?? 0)) / SECOND),
    lianxiren: xiangmuguishu,
    hetongzongjine: project.amount,
    kaihuhang: bank_name,
    yinhangzhanghao: bank_account,
    sftgsj: 0,
    bzjbl: 0,
    bzjzjrje: 0,
    bzjbjje: 0,
    fukuangfangshi: '转账',
    ...values,
  }
  return { app_name: BOND, by: foreman.id, picks: { bond_check: [manager.id] }, ...own, main }
}

export function seedBonds(world: World): void {
  addDictionaries(world, DICTIONARIES)

  const add = (...bond: [place: number, values: BondValues, own: Partial<Story>]) =>
    addRecord(world, bondOf(world, ...bond))
  const bid = { bzjlx: '投标保证金', bzjje: '200000.00', sftgsj: 1, fukuanqixian: '2026-06-30' }
  add(2, bid, { by: projectHead.id, passes: Infinity, age: 90 * DAY })
  const share = { bzjbl: '2', bzjje: '436000.00', bzjzjrje: '200000.00', bzjbjje: '236000.00' }
  add(2, { bzjlx: '履约保证金', ...share }, { age: 5 * HOUR })
}
