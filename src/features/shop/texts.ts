import { countDownFn, getLocalTime, MINUTE } from '@/lib'
import type { CompanyScale, ServiceOrder, ServiceOrderItem, ServicePackage } from '@/server'
import { timeLeft } from './prices'

/** A company's size: "6-20人". */
export const bandText = (scale: Pick<CompanyScale, 'min' | 'max'> | undefined) =>
  scale ? `${scale.min}-${scale.max}人` : ''

/** For how long a solution is bought: "2年", or "6个月" where it is not for whole years. */
export const termText = ({ duration, unit }: Pick<ServicePackage, 'duration' | 'unit'>) =>
  duration % 12 === 0 ? `${duration / 12}年` : `${duration}${unit}`

/** Empty when the time is up, and where this phone's clock must be wrong: then nobody knows how much is left. */
export function timeLeftText(order: Pick<ServiceOrder, 'create_time' | 'expires'>, now: number): string {
  const left = timeLeft(order, now)
  return left > 0 && left < order.expires + MINUTE ? countDownFn(left) : ''
}

/** Until when a solution can be used; a package has no such day. */
export const endText = ({ serve_type, end_time }: ServiceOrderItem) =>
  serve_type !== 2 && end_time ? `有效期至：${getLocalTime(end_time)}` : ''
