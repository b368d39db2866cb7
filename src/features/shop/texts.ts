import { getLocalTime } from '@/lib'
import type { ServiceOrderItem, ServicePackage, ServiceScale } from '@/server'

/** A company's size: "6-20人". */
export const bandText = (scale: Pick<ServiceScale, 'min' | 'max'> | undefined) =>
  scale ? `${scale.min}-${scale.max}人` : ''

/** For how long a solution is bought. */
export const yearsText = ({ duration }: Pick<ServicePackage, 'duration'>) => `${Math.floor(duration / 12)}年`

/** Until when a solution can be used; a package has no such day. */
export const endText = ({ serve_type, end_time }: ServiceOrderItem) =>
  serve_type !== 2 && end_time ? `有效期至：${getLocalTime(end_time)}` : ''
