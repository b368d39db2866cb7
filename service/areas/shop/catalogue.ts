// What the service sells of itself. Prices are whole cents.
import type { CompanyScale, GoodType, ServicePackage } from '@/server/types'
import { Refusal } from '../../call.ts'

export interface Good {
  id: string
  type: GoodType
  name: string
  describe: string
  detail: string
  goodsCode: string
  packages: Package[]
}

interface Package {
  id: string
  duration: number
  unit: string
  cents: number
  scale?: CompanyScale
  isSold: boolean
}

export const SCALES: CompanyScale[] = [
  { id: '1', name: '1-5人', min: 1, max: 5 },
  { id: '2', name: '6-20人', min: 6, max: 20 },
  { id: '3', name: '21-50人', min: 21, max: 50 },
  { id: '4', name: '51-200人', min: 51, max: 200 },
]

/** What so many months cost, in years. */
const TERMS: [months: number, years: number][] = [
  [6, 0.6],
  [12, 1],
  [24, 1.8],
  [36, 2.55],
]

function solution(id: string, name: string, describe: string, yearly: number[]): Good {
  const packages = SCALES.flatMap((scale, size) =>
    TERMS.map(([duration, years]) => ({
      id: `${id}${scale.id}${String(duration).padStart(2, '0')}`,
      duration,
      unit: '个月',
      cents: Math.round((yearly[size] ?? 0) * years),
      scale,
      // Nobody may begin with half a year any more.
      isSold: duration >= 12,
    })),
  )
  const detail = `<h3>${name}</h3><p>${describe}。</p><p>按企业人数选择规模，到期前续费，<strong>时长累加</strong>。</p>`
  return { id, type: 1, name, describe, detail, goodsCode: `DT_GOODS_${id}`, packages }
}

function valueAdded(
  id: string,
  name: string,
  unit: string,
  describe: string,
  prices: Record<number, number>,
): Good {
  const packages = Object.entries(prices).map(([duration, cents]) => ({
    id: `${id}${duration}`,
    duration: Number(duration),
    unit,
    cents,
    isSold: true,
  }))
  const detail = `<h3>${name}</h3><p>${describe}。</p><p>购买后立即到账，全企业共用，<strong>长期有效</strong>。</p>`
  return { id, type: 2, name, describe, detail, goodsCode: `DT_GOODS_${id}`, packages }
}

export const GOODS: Good[] = [
  solution('71', '工程项目管理', '项目、合同、审批与考勤，一部手机管好工地', [99990, 199990, 399990, 799990]),
  solution('72', '企业经营分析', '成本、产值与回款的报表，每天自动更新', [59900, 129900, 259900, 499900]),
  solution('73', '劳务实名制', '工人进场、打卡与工资表，符合监管要求', [39900, 79900, 159900, 299900]),
  valueAdded('81', '短信套餐', '条', '催办、验证码与开工通知的短信', { 100: 1000, 1000: 8000, 5000: 35000 }),
  valueAdded('82', '发票识别', '次', '拍照即可识别发票并查验真伪', { 100: 2000, 1000: 15000 }),
  valueAdded('83', '身份证识别', '次', '拍照录入工人的身份信息', { 200: 3000, 2000: 24000 }),
]

export function findGood(id: string): Good {
  const good = GOODS.find((held) => held.id === id)
  if (!good) throw new Refusal('商品不存在')
  return good
}

export const yuan = (cents: number) => (cents / 100).toFixed(2)

export const packageRecord = ({ cents, isSold, ...pack }: Package): ServicePackage => ({
  ...pack,
  price: yuan(cents),
  is_buy: isSold,
})
