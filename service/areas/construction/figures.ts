// Every figure of a project's progress, computed from its works and their reports.
import type { PartProgressNode, ProgressTrend } from '@/server/types'
import { DAY } from '../../../src/lib/time.ts'
import { groupBy } from '../projects/books.ts'
import { monthsOf } from '../projects/trends.ts'
import type { Construction, Part, Work } from './world.ts'

/** Labour in ten-thousandths of a man-day, so that sums and percentages stay exact. */
interface Figures {
  plan: number
  finish: number
}

/** The figures of one work, over all time or within a month. */
export type Measure = (work: Work) => Figures

const UNIT = 10_000

const labourOf = ({ acreage }: Pick<Work, 'acreage'>) => Math.round(Number(acreage) * UNIT)
const finishOf = (work: Work, percent: number | string) => (labourOf(work) * Number(percent)) / 100

export const manDays = (labour: number) => Math.round(labour) / UNIT

/** With two decimals at most. */
const percentOf = (part: number, whole: number) => (whole ? Math.round((part / whole) * UNIT) / 100 : 0)

export const inAll: Measure = (work) => ({
  plan: labourOf(work),
  finish: finishOf(work, work.progress_rate),
})

const dayNumber = (date: string) => {
  const [year = 0, month = 1, day = 1] = date.split('-').map(Number)
  return Date.UTC(year, month - 1, day) / DAY
}

/** Labour, counted up to the end of a day. */
type Curve = (day: number) => number

/** What is planned, spread evenly over the planned days. */
function planCurve(work: Work): Curve {
  const [start, finish] = [dayNumber(work.plan_start_time), dayNumber(work.plan_finish_time)]
  const labour = labourOf(work)
  const length = Math.max(finish - start, 0) + 1
  return (day) => labour * Math.min(Math.max((day - start + 1) / length, 0), 1)
}

/** What is done: each report has added something on its day. */
function finishCurve(work: Work): Curve {
  let after: Pick<Work, 'progress_rate' | 'reporting_time'> = work
  const additions = work.reports.map(({ before }) => {
    const labour = finishOf(work, Number(after.progress_rate) - Number(before.progress_rate))
    const added = { day: dayNumber(after.reporting_time), labour }
    after = before
    return added
  })
  return (day) => additions.reduce((sum, added) => (added.day <= day ? sum + added.labour : sum), 0)
}

/** A month is written with or without its leading zero. */
function daysOfMonth(month: string): { first: number; last: number } {
  const [year = 0, number = 1] = month.split('-').map(Number)
  return { first: Date.UTC(year, number - 1) / DAY, last: Date.UTC(year, number) / DAY - 1 }
}

export function within(month: string): Measure {
  const { first, last } = daysOfMonth(month)
  const inMonth = (curve: Curve) => curve(last) - curve(first - 1)
  // The share of a plan that falls into a month has no end of decimals.
  const roundPlan = (labour: number) => Math.round(labour / 100) * 100
  return (work) => ({ plan: roundPlan(inMonth(planCurve(work))), finish: inMonth(finishCurve(work)) })
}

export function sumUp(parts: readonly Part[], measure: Measure): Figures {
  const sum = { plan: 0, finish: 0 }
  for (const { works } of parts) {
    for (const work of works) {
      const { plan, finish } = measure(work)
      sum.plan += plan
      sum.finish += finish
    }
  }
  return sum
}

/** Each part's share of the project's labour, in percent. */
export function weigher({ parts }: Construction): (some: readonly Part[]) => number {
  const { plan } = sumUp(parts, inAll)
  return (some) => percentOf(sumUp(some, inAll).plan, plan)
}

/** Buildings, units and rooms, or the parts alone. */
export function progressTree(construction: Construction, measure: Measure): PartProgressNode[] {
  const weigh = weigher(construction)
  function node(name: string, parts: readonly Part[], children: PartProgressNode[] = []): PartProgressNode {
    const { plan, finish } = sumUp(parts, measure)
    return { name, weight: weigh(parts), plan: manDays(plan), finish: manDays(finish), children }
  }
  const leaf = (part: Part, name: string) => ({ ...node(name, [part]), area_id: part.id })

  if (construction.type === 'custom') return construction.parts.map((part) => leaf(part, part.area_name))
  return [...groupBy(construction.parts, (part) => part.area_name)].map(([building, inBuilding]) => {
    const units = [...groupBy(inBuilding, (part) => part.area_second)].map(([unit, rooms]) =>
      node(
        unit,
        rooms,
        rooms.map((part) => leaf(part, part.area_four)),
      ),
    )
    return node(building, inBuilding, units)
  })
}

function trendOf({ parts }: Construction, title: string, days: { label: string; day: number }[]) {
  const works = parts.flatMap((part) => part.works)
  const whole = sumUp(parts, inAll).plan
  function line(name: string, curveOf: (work: Work) => Curve) {
    const curves = works.map(curveOf)
    const until = (day: number) => curves.reduce((sum, curve) => sum + curve(day), 0)
    return { name, data: days.map(({ day }) => percentOf(until(day), whole)), stack: '进度' }
  }
  return {
    title,
    xAxis: days.map(({ label }) => label),
    yAxis: { name: '%', min: 0 },
    series: [line('计划进度', planCurve), line('完成进度', finishCurve)],
  } satisfies ProgressTrend
}

/** Day by day. */
export function monthTrend(construction: Construction, month: string) {
  const { first, last } = daysOfMonth(month)
  const days = Array.from({ length: last - first + 1 }, (_, index) => ({
    label: `${index + 1}日`,
    day: first + index,
  }))
  return trendOf(construction, '本月施工进度趋势', days)
}

/** Month by month, as long as the plan runs. */
export function totalTrend(construction: Construction) {
  const planned = construction.parts
    .flatMap(({ works }) => works.flatMap((work) => [work.plan_start_time, work.plan_finish_time]))
    .map((date) => ({ date }))
  const days = monthsOf(planned).map((label) => ({ label, day: daysOfMonth(label).last }))
  return trendOf(construction, '施工进度总趋势', days)
}

/** How far a project has come in this month and in all, in percent of what is planned. */
export function completionRatios(construction: Construction | undefined, month: string) {
  const ratio = (measure: Measure) => {
    const { plan, finish } = sumUp(construction?.parts ?? [], measure)
    return percentOf(finish, plan)
  }
  return { month_rate: ratio(within(month)), total_rate: ratio(inAll) }
}
