import { expect, test } from 'vitest'
import { defineComponent, effectScope, h, type Component } from 'vue'
import { popup } from '@/store'
import { settle, startApp } from '@/testing'
import {
  back,
  definePages,
  onBackPress,
  onHide,
  onShow,
  onUnload,
  openAddress,
  openForResult,
  openPaths,
  pressBack,
  push,
  relaunch,
  usePage,
} from '.'

const STEP = 'pages/developer/step'

async function startWithSteps() {
  const log: string[] = []
  const steps: ReturnType<typeof usePage<typeof STEP>>[] = []
  function watchHooks(name: string) {
    onShow((reason) => log.push(`${name} show ${reason}`))
    onHide(() => log.push(`${name} hide`))
    onUnload(() => log.push(`${name} unload`))
  }
  const step = defineComponent(() => {
    const page = usePage(STEP)
    steps.push(page)
    watchHooks(`step${page.query.depth}`)
    return () => h('p')
  })
  const app = await startApp(() => watchHooks('main'))
  definePages({ [STEP]: { settings: {}, component: step } })
  log.length = 0
  return { app, log, steps, step }
}

test('an answer arrives after the page below has shown again', async () => {
  const { log, steps } = await startWithSteps()
  void openForResult(STEP, { depth: 1 }).then((answer) => log.push(`answer ${String(answer)}`))
  await settle()
  steps[0]?.close('钢筋')
  await settle()
  expect(log).toEqual([
    'main hide',
    'step1 show first',
    'step1 hide',
    'step1 unload',
    'main show page',
    'answer 钢筋',
  ])
})

test('a page closes itself from under a dialog, and its late moves do nothing', async () => {
  const { app, log, steps } = await startWithSteps()
  push(STEP, { depth: 1 })
  await settle()
  popup.open({ content: '提醒' })
  await settle()
  steps[0]?.close()
  steps[0]?.close()
  steps[0]?.push(STEP, { depth: 2 })
  await settle()
  expect(app.dialogs()).toHaveLength(1)
  await app.tap('确认')
  expect(openPaths()).toEqual(['pages/index'])
  expect(log.at(-1)).toBe('main show page')
})

test('a query is a copy, and a page closes alone', async () => {
  const { steps } = await startWithSteps()
  const query = { depth: 1 }
  push(STEP, query)
  query.depth = 2
  await settle()
  expect(steps[0]?.query.depth).toBe(1)
  push(STEP, query)
  await settle()
  steps[1]?.close()
  expect(openPaths()).toEqual(['pages/index', STEP])
})

test('Back during a slow load keeps the old page, and the opener gets its empty answer', async () => {
  const { log, step } = await startWithSteps()
  let arrive!: (file: { default: Component }) => void
  definePages({ [STEP]: { settings: {}, load: () => new Promise((resolve) => (arrive = resolve)) } })
  const answer = openForResult(STEP, { depth: 1 })
  await settle()
  back()
  expect(await answer).toBeUndefined()
  arrive({ default: step })
  await settle()
  expect(log).toEqual([])
})

test('a hook that throws is reported and stops neither the others nor the move', async () => {
  let hidden = 0
  const app = await startApp(() => {
    onHide(() => {
      throw new Error('broken hook')
    })
    onHide(() => hidden++)
  })
  relaunch('pages/login/index')
  await settle()
  expect([hidden, app.reported.length]).toEqual([1, 1])
})

test('Back asks the page first and never closes the last one', async () => {
  let isKeeping = true
  await startApp(() => {
    onBackPress(() => isKeeping)
    // A part of the page that has gone is asked no more.
    const part = effectScope()
    part.run(() => onBackPress(() => true))
    part.stop()
  })
  expect(pressBack('key')).toBe(true)
  isKeeping = false
  expect(pressBack('key')).toBe(false)
  back(3)
  expect(openPaths()).toEqual(['pages/index'])
})

test.each([
  'https://elsewhere.test/pages/index',
  '/pages/nowhere',
  'constructor',
  '/components/kw-vendor/vesko-popup/vesko-popup?content=x',
])('the address %s opens nothing', async (address) => {
  await startApp()
  expect(openAddress(address)).toBe(false)
  expect(openPaths()).toEqual(['pages/index'])
})
