/*
 * Times a form of 200 fields whose own script adds them all up: its first opening, its second, and
 * a keystroke. addScript rewrites the form in the app's world before the rounds begin, so each
 * phone loads the changed one. A round takes a new phone to the workbench, opens the form twice
 * and types into the one still open; the second opening can thus use what the first has loaded.
 */
import { setTimeout as sleep } from 'node:timers/promises'
import { field } from '../service/areas/applications/forms/fields.ts'
import { DEMO_PEOPLE } from '../service/people.ts'
import type { TestServer } from '../service/testServer.ts'
import { fieldsOf } from '../src/features/developer/benchFields.ts'
import {
  openPhone,
  rest,
  signIn,
  SLOWDOWN,
  timeKeystroke,
  timeOpening,
  TOP,
  type Bench,
  type Row,
} from './harness.ts'

const NAME = '采购申请'

/** Adds up all fields, at first and after each key. */
const SCRIPT = `function add() {
  var sum = 0
  for (var index = 0; index < 200; index++) sum += Number(document.querySelector('.f' + index).value) || 0
  var total = document.querySelector('.total')
  total.value = sum.toFixed(2)
  total.dispatchEvent(new Event('input'))
}
document.addEventListener('input', function (event) {
  if (event.target.className !== 'total') add()
})
add()`

function addScript({ world }: TestServer): void {
  const form = world.applications.find(({ app_name }) => app_name === NAME)?.form
  if (!form) throw new Error(`${NAME} has no form`)
  form.condition_field = []
  form.table_js = SCRIPT
  // The script reads the fields .f0 to .f199, so its 200 and the one given here have to change
  // together.
  form.table_field = [field('Money', 'total', '合计'), ...fieldsOf(200)]
}

/** The workbench of somebody who has used the app for a while: all files are there. */
async function openWorkbench({ browser, app }: Bench) {
  const phone = await openPhone(browser)
  const { page, devTools } = phone
  const slowDown = (rate: number) => devTools.send('Emulation.setCPUThrottlingRate', { rate })
  await signIn(page, app, DEMO_PEOPLE.master)
  // The app loads at full speed, as this part is not timed. The slowdown is set only when all is
  // quiet.
  await slowDown(1)
  await page.goto(app.url, { waitUntil: 'networkidle', timeout: 120_000 })
  await page.getByRole('tab', { name: '工作台' }).tap()
  await page.getByRole('region', { name: '全部应用' }).getByRole('button', { name: NAME }).waitFor()
  // Files that are fetched in the background get time to arrive.
  await sleep(3000)
  await slowDown(SLOWDOWN)
  return phone
}

export async function measureScripts(bench: Bench): Promise<Row[]> {
  addScript(bench.app)
  const { first, again, key } = await bench.repeat(async () => {
    const { page, close } = await openWorkbench(bench)
    const open = async () => (await timeOpening(page, NAME, '字段1', '字段15')).usable
    const first = await open()
    await sleep(1000)
    await page.locator(TOP).getByRole('button', { name: '返回', exact: true }).tap()
    await rest()
    const again = await open()
    await rest()
    // Needs the form of the second opening, so no way back comes before.
    const key = await timeKeystroke(page, 2)
    await close()
    return { first, again, key }
  }, 9)
  return [
    { name: '200 fields and a script: first opened', value: first, unit: 'ms', limit: 525 },
    { name: '  opened again', value: again, unit: 'ms', limit: 331 },
    { name: '  a keystroke', value: key, unit: 'ms', limit: 25 },
  ]
}
