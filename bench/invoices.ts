import { DEMO_PEOPLE } from '../service/people.ts'
import { openPhone, rest, signIn, timeKeystroke, TOP, type Bench, type Row } from './harness.ts'

/** What `timeKeystroke` types. */
const TYPED = [7, 14, 21, 28]

/** Each key finds other contracts than the last one, but always a screenful, so that only the search differs. */
const contracts = (count: number) =>
  Array.from({ length: count }, (_, index) => ({
    hetongmingcheng: `合同${index + 1}号：${TYPED.filter((_, place) => place !== index % 4).join('、')}`,
  }))

export async function measureInvoices({ browser, app, repeat }: Bench): Promise<Row[]> {
  const phone = await openPhone(browser)
  const { page } = phone
  const tap = (name: string) => page.locator(TOP).getByRole('button', { name }).first().tap()
  await signIn(page, app, DEMO_PEOPLE.manager)
  await page.goto(app.url, { waitUntil: 'networkidle' })
  await page.getByRole('tab', { name: '工作台' }).tap()
  await tap('项目发票池')
  await tap('归集')
  await page.locator(TOP).getByRole('checkbox').first().tap()

  async function timeFilter(count: number): Promise<number> {
    const list = contracts(count)
    app.world.bringbacks.set('material_contract', () => ({ head: [], content: { list, total: count } }))
    await tap('归集到...')
    await tap('望湖花园二期')
    await tap('材料发票')
    await page.getByRole('button', { name: '合同1号' }).waitFor()
    await rest()
    // Behind the search of the page itself.
    const time = await timeKeystroke(page, 1)
    await tap('清除')
    // A second tap on the same button would count as half of a double one.
    for (const step of ['返回上一步', '返回上一步', '取消']) await tap(step).then(rest)
    return time
  }
  const typing = await repeat(async () => ({ floor: await timeFilter(40), value: await timeFilter(2000) }), 7)
  await phone.close()
  return [{ name: '2000 contracts: a keystroke', ...typing, unit: 'ms', limit: 1.2 }]
}
