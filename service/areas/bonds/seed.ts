import { decimalMath, toFixedCopy } from '../../../src/lib/decimal.ts'
import { DAY, dateText, HOUR } from '../../../src/lib/time.ts'
import { DEMO_PEOPLE, QINGLING } from '../../people.ts'
import { projectAt } from '../projects/contracts.ts'
import { addDictionaries } from '../dictionary/seed.ts'
import { addRecord, type Story } from '../records/seed.ts'
import { dayIn, nextId, type World } from '../../world.ts'
import { BOND, GUARANTEE } from './forms.ts'

const { manager, foreman, projectHead } = DEMO_PEOPLE

const DICTIONARIES = {
  bond_type: '投标保证金 履约保证金 质量保证金 安全保证金 其它保证金',
  sys_pay_type: '现金 转账 支票 承兑 其他',
  guarantee_type: '投标保函 履约保函 预付款保函 质量保函',
  bank_type: '华夏银行 中国银行 招商银行 光大银行',
}

type BondValues = { bzjlx: string; bzjje: string } & Record<string, unknown>

/** A bond for the project at `place` among the company's. */
export function bondOf(world: World, place: number, values: BondValues, own: Partial<Story> = {}): Story {
  const { bank_account, bank_name, xiangmuguishu, ...facts } = projectAt(world, place)
  const main = {
    ...facts,
    dengjiriqi: dateText(world.now() - (own.age ?? 0)),
    lianxiren: xiangmuguishu,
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

/** The request of the project at `place`, under the keys that a picked one carries. Its fees follow from the amount. */
export function requestOf(world: World, place: number, baohanleixing: string, amount: number) {
  const { project_sn, xiangmumingcheng, jianshedanwei } = projectAt(world, place)
  const [baozhengjinbili, shouxufeibili, qishu] = ['10', '0.5', '2']
  return {
    companyId: QINGLING,
    bhsq_sn: `BH-2026-${String(place + 1).padStart(3, '0')}`,
    bhsq_id: nextId(world),
    project_sn,
    xiangmumingcheng,
    jianshedanwei,
    baohanleixing,
    baohanjine: toFixedCopy(amount),
    biaozhungeshi: '是',
    youxiaoqixian: dayIn(world, 360),
    zhidingbanliyinxing: '中国银行',
    baozhengjinbili,
    shouxufeibili,
    qishu,
    baozhengjinjine: toFixedCopy(amount * 0.1),
    shouxufeijine: toFixedCopy(amount * 0.01),
  }
}

/** A guarantee that has been got for a request. */
export function guaranteeOf(world: World, place: number, own: Partial<Story> = {}): Story {
  const request = world.guaranteeRequests[place]
  if (!request) throw new Error(`There is no request ${place}`)
  const { companyId, ...values } = request
  const main = {
    ...values,
    baohanmingcheng: '中国银行杭州余杭支行',
    baohanbianhao: `LG-${request.bhsq_sn}`,
    kailiriqi: dayIn(world, -40),
    jiezhiriqi: dayIn(world, 360),
    tixingriqi: dayIn(world, 330),
    zhifujine: toFixedCopy(decimalMath.add(request.baozhengjinjine, request.shouxufeijine)),
    ...own.main,
  }
  return { app_name: GUARANTEE, by: foreman.id, picks: { guarantee_check: [manager.id] }, ...own, main }
}

export function seedBonds(world: World): void {
  addDictionaries(world, DICTIONARIES)

  const add = (...bond: [place: number, values: BondValues, own: Partial<Story>]) =>
    addRecord(world, bondOf(world, ...bond))
  const bid = { bzjlx: '投标保证金', bzjje: '200000.00', sftgsj: 1, fukuanqixian: dayIn(world, -60) }
  add(2, bid, { by: projectHead.id, passes: Infinity, age: 90 * DAY })
  const share = { bzjbl: '2', bzjje: '436000.00', bzjzjrje: '200000.00', bzjbjje: '236000.00' }
  add(2, { bzjlx: '履约保证金', ...share }, { age: 5 * HOUR })

  world.guaranteeRequests.push(
    requestOf(world, 0, '履约保函', 386_000),
    requestOf(world, 1, '预付款保函', 1_250_000),
    requestOf(world, 2, '质量保函', 109_000),
    requestOf(world, 5, '履约保函', 640_000),
  )
  addRecord(world, guaranteeOf(world, 2, { passes: Infinity, age: 30 * DAY }))
  addRecord(world, guaranteeOf(world, 1, { by: projectHead.id, age: 4 * HOUR }))
}
