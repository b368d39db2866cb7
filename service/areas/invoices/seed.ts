import type { PoolType } from '@/server/types'
import { DEMO_PEOPLE, QINGLING } from '../../people.ts'
import type { World } from '../../world.ts'
import { applicationCalled } from '../applications/world.ts'
import { classify, filePicture, POOLS } from './pools.ts'

const { manager, foreman } = DEMO_PEOPLE

/** The picture of an invoice or a receipt, which no other is like. Gives its key in the bucket. */
function addPicture(world: World, title: string, number: number): string {
  const key = `flow/${QINGLING}/demo/${title}${number}.svg`
  const line = (y: number) => `<path d="M20 ${y}h200M20 ${y + 16}h140" stroke="#b9a98f" stroke-width="3"/>`
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 240 160" font-family="sans-serif"><path d="M0 0h240v160H0z" fill="#fdf8ec"/><text x="120" y="34" text-anchor="middle" font-size="20" fill="#a8442a">${title}</text><text x="220" y="52" text-anchor="end" font-size="11" fill="#444">No ${number}</text>${line(70)}${line(108)}<circle cx="196" cy="124" r="20" fill="none" stroke="#d02528" stroke-width="3"/></svg>`
  world.bucket.objects.set(key, { content: Buffer.from(picture), type: 'image/svg+xml' })
  return key
}

export function seedPools(world: World): void {
  const caIdOf = (name: string) => applicationCalled(world, QINGLING, name)?.ca_id ?? ''
  let number = 4100
  const file = (pool: PoolType, userId: string, group?: string) => {
    const place = { ca_id: caIdOf(POOLS[pool]), userId, group }
    const record = filePicture(world, place, addPicture(world, '增值税发票', ++number))
    world.records.unshift(record)
    return record
  }

  for (const { id } of [manager, foreman])
    for (const [status, group] of ['1 差旅费', '1 办公费', '2 差旅费', '3 招待费', '3 办公费'].map((text) =>
      text.split(' '),
    ))
      Object.assign(file('1', id, group).main, { status })

  for (let count = 0; count < 18; count++) file('2', foreman.id)
  const [project] = world.projects.filter(({ companyId }) => companyId === QINGLING)
  if (!project) return
  const contract = { name: '浙江远达钢铁有限公司材料合同', number: 'CG-01' }
  for (const [kind, name] of [
    ['cl', '材料发票'],
    ['cl', '材料发票'],
    ['qt', '其他发票'],
  ] as const)
    classify(world, file('2', manager.id), kind, { ca_id: caIdOf(name), project, contract }, manager)
}
