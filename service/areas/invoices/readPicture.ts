// Nothing is read here. What a picture seems to show follows from its content, so the same one always shows the same.
import { createHash } from 'node:crypto'
import type { RecognisedInvoice } from '@/server/types'
import { taxSplit } from '../../../src/features/invoices/invoice/taxSplit.ts'
import { DAY, getLocalTime, SECOND } from '../../../src/lib/time.ts'
import { BUCKET_NAME } from '../../bucket/bucket.ts'
import { Refusal } from '../../call.ts'
import type { World } from '../../world.ts'
import { BUYER } from './invoices.ts'

const SELLERS = [
  ['浙江远达钢铁有限公司', '91330110MA27XY8810'],
  ['杭州建友混凝土有限公司', '91330110MA2AX41B2C'],
  ['余杭永固混凝土有限公司', '91330110758852306F'],
  ['杭州宏达钢材有限公司', '91330104MA2B0K7T31'],
] as const
const RATES = ['13', '9', '3', '6']

/** Its hash, and numbers that are as good as drawn by lot, each below its limit. */
export function lookAt({ bucket }: World, url: string) {
  const key = decodeURIComponent(url.split(`/${BUCKET_NAME}/`).at(-1) ?? '')
  const picture = bucket.objects.get(key)
  if (!picture) throw new Refusal('未找到图片，请重新上传')
  const sha1 = createHash('sha1').update(picture.content).digest('hex')
  const draw = (place: number, limit: number) => parseInt(sha1.slice(place * 4, place * 4 + 8), 16) % limit
  return { sha1, draw }
}

export function readInvoice(world: World, url: string): RecognisedInvoice {
  const { sha1, draw } = lookAt(world, url)
  const [xiaoshoufangmc, xiaoshoufangshuihao] = SELLERS[draw(0, SELLERS.length)] ?? SELLERS[0]
  const jine = ((draw(1, 9_000_000) + 10_000) / 100).toFixed(2)
  const shuilv = RATES[draw(2, RATES.length)] ?? ''
  const { net, tax } = taxSplit(jine, shuilv) ?? { net: '', tax: '' }
  return {
    fapaiohaoma: String(draw(3, 100_000_000)).padStart(8, '0'),
    fapiaodaima: `0330021${String(draw(4, 100_000)).padStart(5, '0')}`,
    kaipiaoriqi: getLocalTime((world.now() - draw(5, 60) * DAY) / SECOND),
    jine,
    shuilv,
    shuiqianjine: net,
    shuie: tax,
    ...BUYER,
    xiaoshoufangmc,
    xiaoshoufangshuihao,
    url,
    sha1,
  }
}
