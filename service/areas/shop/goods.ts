import type { ScaleGroup, ServiceSolution, UpgradeOption, ValueAddedEntry } from '@/server/types'
import { DAY, dateText } from '../../../src/lib/time.ts'
import { administrator, oneOf, Refusal, text, type Answers, type Call } from '../../call.ts'
import type { World } from '../../world.ts'
import { membersOf } from '../companies/world.ts'
import { findGood, GOODS, packageRecord, SCALES, yuan, type Good } from './catalogue.ts'
import { holdingOf, type Holding } from './world.ts'

const YEAR = 365 * DAY

export const isRunning = ({ now }: World, { endsAt = 0 }: Holding) => endsAt > now()

function standing(world: World, good: Good, holding: Holding): string {
  if (good.type === 2) return `剩余：${holding.quantity ?? 0}${good.packages[0]?.unit ?? ''}`
  if (!holding.endsAt) return '未开通'
  if (!isRunning(world, holding)) return `已于${dateText(holding.endsAt)}到期`
  return `剩余${Math.ceil((holding.endsAt - world.now()) / DAY)}天，${dateText(holding.endsAt)}到期`
}

function solutionRecord(world: World, companyId: string, good: Good): ServiceSolution {
  const holding = holdingOf(world, companyId, good)
  return {
    id: good.id,
    type: good.type,
    solution_name: good.name,
    solution_describe: good.describe,
    solution_detail: good.detail,
    text: standing(world, good, holding),
    is_expired: good.type === 1 ? !isRunning(world, holding) : !holding.quantity,
    is_max: holding.scaleId === SCALES.at(-1)?.id,
    goods_code: good.goodsCode,
  }
}

const fits = (world: World, companyId: string, { max }: { max: number }) =>
  membersOf(world, companyId).length <= max

/** Nobody gives up a size that they still have. */
function sizesOf(world: World, companyId: string, good: Good) {
  const holding = holdingOf(world, companyId, good)
  return isRunning(world, holding)
    ? SCALES.slice(SCALES.findIndex(({ id }) => id === holding.scaleId))
    : SCALES
}

const yearlyPrice = (good: Good, scaleId?: string) =>
  good.packages.find(({ scale, duration }) => scale?.id === scaleId && duration === 12)?.cents ?? 0

/** A larger size costs the difference for the time that is left. */
export function upgradesOf(world: World, companyId: string, good: Good) {
  const holding = holdingOf(world, companyId, good)
  if (!isRunning(world, holding)) return []
  const years = ((holding.endsAt ?? 0) - world.now()) / YEAR
  const [, ...larger] = sizesOf(world, companyId, good)
  return larger.map((scale) => ({
    scale,
    cents: Math.ceil((yearlyPrice(good, scale.id) - yearlyPrice(good, holding.scaleId)) * years),
  }))
}

function askedGood(call: Call) {
  return { companyId: administrator(call).companyId, good: findGood(text(call, 'solution_id')) }
}

export const goodsAnswers: Answers = {
  'GET /api/renew/index'(call) {
    const { companyId } = administrator(call)
    const ofType = (type: number) =>
      GOODS.filter((good) => good.type === type).map((good) => solutionRecord(call.world, companyId, good))
    return { data: { solution: ofType(1), value_added: ofType(2) } }
  },

  'GET /api/renew/lists'(call) {
    const { companyId, good } = askedGood(call)
    oneOf(call, 'serve_type', [good.type])
    const solution = solutionRecord(call.world, companyId, good)
    if (good.type === 2) return { data: { list: good.packages.map(packageRecord), solution } }
    const list = sizesOf(call.world, companyId, good).map((scale): ScaleGroup => ({
      name: scale.name,
      purchase: fits(call.world, companyId, scale),
      data: good.packages.filter((pack) => pack.scale === scale).map(packageRecord),
    }))
    return { data: { list, solution } }
  },

  'GET /api/renew/upgradeList'(call) {
    const { companyId, good } = askedGood(call)
    oneOf(call, 'serve_type', [3])
    const list = upgradesOf(call.world, companyId, good).map(
      ({ scale: { id, name }, cents }): UpgradeOption => ({ scale: { id, name }, price: yuan(cents) }),
    )
    return { data: { list, solution: solutionRecord(call.world, companyId, good) } }
  },

  'GET /api/renew/third_serve'(call) {
    const { companyId } = administrator(call)
    oneOf(call, 'requestServer', ['app'])
    text(call, 'app_method')
    const data = GOODS.filter(({ type }) => type === 2).map((good): ValueAddedEntry => {
      const { id, solution_name, solution_describe, solution_detail } = solutionRecord(
        call.world,
        companyId,
        good,
      )
      const surplus_num = holdingOf(call.world, companyId, good).quantity ?? 0
      return {
        solution: { id, solution_name, solution_describe, solution_detail, surplus_num },
        surplus_num,
        unit: good.packages[0]?.unit ?? '',
        goods_code: good.goodsCode,
      }
    })
    return { data }
  },
}

/** A package that this company may buy. */
export function soldPackage(world: World, companyId: string, good: Good, packageId: string) {
  const pack = good.packages.find(({ id }) => id === packageId)
  if (!pack?.isSold) throw new Refusal('该套餐已停售')
  if (pack.scale && !fits(world, companyId, pack.scale)) throw new Refusal('该规模套餐低于目前企业人员')
  if (pack.scale && !sizesOf(world, companyId, good).includes(pack.scale))
    throw new Refusal('该规模低于正在使用的规模')
  return pack
}
