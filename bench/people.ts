/*
 * Measures the pages that hold much: a picker of 5,000 people, a list of ten notices with pasted
 * markup, and an editor with 500 paragraphs. One phone goes through all three in that order and is
 * loaded anew after the picker, so that its requests can be timed. A second phone with 50 people
 * serves the picker alone, and a third shows a bare editable element as the floor for typing. The
 * notices are changed in the server's world, so each text has to be set before the page that shows
 * it is opened.
 */
import type { Page } from '@playwright/test'
import { DEMO_PEOPLE } from '../service/people.ts'
import type { TestServer } from '../service/testServer.ts'
import { openPhone, rest, signIn, timeOpening, TOP, type Bench, type Row } from './harness.ts'

declare global {
  interface Window {
    /**
     * How long the latest answered request took, body included. `timeNotices` subtracts it, which
     * holds as long as the notices are the last thing asked for.
     */
    waited: number
  }
}

const { manager } = DEMO_PEOPLE
const [FEW, MANY] = [50, 5000]
const PARAGRAPHS = 500

const back = (page: Page) => page.locator(TOP).getByRole('button', { name: '返回' }).tap().then(rest)

/** Lets the picker list so many people, without the service's own time for them. */
async function listPeople(page: Page, count: number): Promise<void> {
  const data = Array.from({ length: count }, (_, index) => {
    const id = String(1000 + index)
    return { id, user_id: id, username: `工人${index}号`, avatar: '', post: '钢筋工' }
  })
  const body = JSON.stringify({ code: 1, msg: '', data })
  // Answered within the browser, so the request never reaches the service. The route must stand
  // before the page is loaded, and one body serves every round.
  await page.route('**/getMem', (route) => route.fulfill({ contentType: 'application/json', body }))
}

async function timePicker(page: Page, count: number) {
  const { usable: open } = await timeOpening(page, '选择人员', '工人0号', '工人0号')
  await rest()
  // The label has to show the very number that `listPeople` was given, or the wait for it never
  // succeeds.
  const { usable: tick } = await timeOpening(page, '全选', `已选择：${count}人`, `已选择：${count}人`)
  await rest()
  await back(page)
  return { open, tick }
}

/** A page of text as a word processor hands it to the clipboard: 200 KB of markup. */
function pastedText(): string {
  const style = 'mso-style-name:正文;margin:0cm 0cm 8pt;line-height:107%;font-family:宋体;color:black'
  const paragraph = `<p class="MsoNormal" style="${style}"><span lang="ZH-CN" style="${style}">各项目部请自查。</span></p>`
  // Rounded up to whole paragraphs, so the text has at least 200,000 characters.
  return paragraph.repeat(Math.ceil(200_000 / paragraph.length))
}

function fillNotices({ world }: TestServer, html: string): void {
  for (const notice of world.notices) notice.values.gonggaoneirong = html
}

/** Runs in the page: notes how long the last request has waited for the whole of its answer. */
function watchAnswers(): void {
  // Kept before the replacement below takes its name, and bound because the browser's `fetch`
  // refuses another `this`.
  const send = window.fetch.bind(window)
  window.fetch = async (...request) => {
    const askedAt = performance.now()
    const answer = await send(...request)
    // Reading the body here makes the wait include its download. A body can be read only once, so
    // `text` is replaced by one that gives the kept string; other readers, such as `json`, would
    // find it used up.
    const text = await answer.text()
    window.waited = performance.now() - askedAt
    return Object.assign(answer, { text: () => Promise.resolve(text) })
  }
}

/** Gives the ms from the tap to the painted notices, but for the wait: the network has its own time for long texts. */
function timeNotices(page: Page): Promise<number> {
  return page.evaluate(async (top) => {
    const opener = [...document.querySelectorAll('button')].find(
      (node) => !node.closest('[inert]') && node.textContent.trim() === '通知公告',
    )
    const start = performance.now()
    opener?.click()
    while (!document.querySelector(top)?.textContent.includes('加载完毕')) await painted()
    await painted()
    // With 300 ms from the tap to the paint and 180 ms of waiting for the answer, 120 ms remain
    // for the page itself.
    return performance.now() - start - window.waited
  }, TOP)
}

/**
 * Types into the middle of a long text. Gives the ms until a letter could be painted, as the mean of ten: no script is due
 * any more, and the page is laid out. How long the next frame then takes to come is chance.
 */
function timeLetter(page: Page): Promise<number> {
  return page.evaluate(async () => {
    const text = document.querySelector<HTMLElement>('[contenteditable]')
    const paragraph = text?.querySelectorAll('p')[250]
    if (!text || !paragraph) throw new Error('There is no long text')
    text.focus()
    // In 第250段 the caret lands between the 5 and the 0, inside a text node with others before and
    // after it. The index needs at least 251 paragraphs; both editors are given 500.
    getSelection()?.collapse(paragraph.firstChild, 3)
    let sum = 0
    for (let count = 0; count < 10; count++) {
      await painted()
      const start = performance.now()
      // eslint-disable-next-line @typescript-eslint/no-deprecated
      document.execCommand('insertText', false, '字')
      // The posted task runs after the handlers of the input and the promises they settle. Reading
      // the box then forces the layout within the timed span.
      await scheduler.postTask(() => document.body.getBoundingClientRect())
      sum += performance.now() - start
    }
    return sum / 10
  })
}

export async function measurePeople({ browser, developer, floor, repeat }: Bench): Promise<Row[]> {
  const [large, small, plain] = [await openPhone(browser), await openPhone(browser), await openPhone(browser)]
  for (const [{ page }, count] of [
    [large, MANY],
    [small, FEW],
  ] as const) {
    await signIn(page, developer, manager)
    await listPeople(page, count)
    await page.goto(`${developer.url}#/pages/developer/index`, { waitUntil: 'networkidle' })
  }
  // The phones take turns within a round, so neither slows the other and both figures come from
  // the same conditions.
  const picker = await repeat(async () => {
    const [many, few] = [await timePicker(large.page, MANY), await timePicker(small.page, FEW)]
    return { openMany: many.open, openFew: few.open, tickMany: many.tick, tickFew: few.tick }
  })
  await small.close()

  const { page } = large
  const { world } = developer
  const [first] = world.notices.filter(({ companyId }) => companyId === '11')
  if (!first) throw new Error('There is no notice')
  // Copies the first notice until the company has ten: with 3 there, 7 are added. Each copy has
  // its own `values`, so a change to one does not reach the others.
  while (world.notices.filter(({ companyId }) => companyId === '11').length < 10)
    world.notices.push({ ...first, id: `n${world.notices.length}`, values: { ...first.values } })
  await page.addInitScript(watchAnswers)
  // The address differs from the current one at most after the #, which would not load a new
  // document, and `watchAnswers` would not run. The blank page in between forces a real load.
  await page.goto('about:blank')
  await page.goto(`${developer.url}#/pages/developer/index`, { waitUntil: 'networkidle' })
  await page.getByRole('button', { name: '工作台' }).tap()
  await page.locator(TOP).getByRole('button', { name: '通知公告' }).first().waitFor()
  const timeList = async (html: string) => {
    // The text is set before the tap, as the list is asked for when it opens.
    fillNotices(developer, html)
    const time = await timeNotices(page)
    await rest()
    await back(page)
    return time
  }
  const list = await repeat(async () => ({
    long: await timeList(pastedText()),
    short: await timeList('<p>各项目部请自查。</p>'),
  }))

  const text = Array.from({ length: PARAGRAPHS }, (_, index) => `<p>第${index}段，各项目部请自查。</p>`).join(
    '',
  )
  fillNotices(developer, text)
  await plain.page.goto(floor.url)
  // The same 500 paragraphs without the app around them, so the floor is what the browser itself
  // needs for a letter.
  await plain.page.evaluate((html) => {
    document.body.innerHTML = `<div contenteditable style="height:100vh;overflow:auto">${html}</div>`
  }, text)
  await page.locator(TOP).getByRole('button', { name: '通知公告' }).first().tap()
  await page
    .getByRole('button', { name: /的操作$/ })
    .first()
    .tap()
  await page.getByRole('button', { name: '编辑' }).tap()
  await page.getByRole('textbox', { name: '公告内容' }).waitFor().then(rest)
  const typing = await repeat(async () => ({
    value: await timeLetter(page),
    floor: await timeLetter(plain.page),
  }))
  await Promise.all([large, plain].map(({ close }) => close()))

  return [
    {
      name: '5000 people: opening the picker',
      value: picker.openMany,
      unit: 'ms',
      floor: picker.openFew,
      limit: 2,
    },
    { name: '5000 people: ticking all', value: picker.tickMany, unit: 'ms', floor: picker.tickFew, limit: 2 },
    { name: 'Ten pasted notices, against short', value: list.long, unit: 'ms', floor: list.short, limit: 2 },
    { name: '500 paragraphs: a letter', ...typing, unit: 'ms', limit: 2.9 },
  ]
}
