import type { VideoRecord } from '@/server/types'
import { DEMO_PEOPLE } from '../service/people.ts'
import { openPhone, rest, signIn, timeOpening, type Bench, type Row } from './harness.ts'

const COUNT = 300
const LAST = `视频${COUNT - 1}号`

export async function measureVideos({ browser, app, formFloor, repeat }: Bench): Promise<Row[]> {
  const [{ page, close }, bare] = [await openPhone(browser), await openPhone(browser)]
  const [sample] = app.world.videos
  const rows = Array.from({ length: COUNT }, (_, index): VideoRecord => {
    return {
      ...sample,
      id: String(index),
      data_name: `视频${index}号`,
      data_content: [{ url: '/film.webm' }],
    }
  })
  const body = JSON.stringify({ code: 1, msg: '', data: { list: rows, last_page: 1 } })
  await page.route('**/study/list?*list_type=all*', (route) =>
    route.fulfill({ contentType: 'application/json', body }),
  )
  let films = 0
  page.on('request', (request) => {
    if (request.url().endsWith('.webm')) films++
  })
  await signIn(page, app, DEMO_PEOPLE.foreman)
  await page.goto(app.url, { waitUntil: 'networkidle' })
  await bare.page.goto(formFloor.url)
  const plain = rows.map(({ data_name = '', cover_image }) => ({
    title: data_name,
    url: cover_image?.[0]?.url ?? '',
  }))
  await bare.page.evaluate((value) => void Object.assign(window, { floorRows: value }), plain)

  const { floor, time } = await repeat(async () => {
    const { whole: barely } = await timeOpening(bare.page, '长列表', '视频0号', LAST)
    await rest()
    await bare.page.getByRole('button', { name: '长列表' }).tap()
    await page.getByRole('button', { name: '全面了解' }).tap()
    await page.getByRole('tab', { name: '所有视频' }).waitFor()
    await rest()
    const { whole } = await timeOpening(page, '所有视频', '视频0号', LAST)
    await rest()
    await page.goBack()
    await rest()
    return { floor: barely, time: whole }
  })
  await close()
  await bare.close()
  return [
    { name: `${COUNT} rows of videos`, value: time, unit: 'ms', floor, limit: 1.5 },
    { name: 'Videos fetched before one is played', value: films, unit: 'files', limit: 0 },
  ]
}
