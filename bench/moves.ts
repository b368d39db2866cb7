import type { CDPSession, Page } from '@playwright/test'
import { openPhone, rest, type Bench, type Row } from './harness.ts'

/** Taps a button of the top page and gives the ms until another page has been painted. */
function move(page: Page, name: string): Promise<number> {
  return page.evaluate(async (wanted) => {
    const top = () => document.querySelector('[data-page]:not([inert])')
    const from = top()
    const buttons = [...(from?.querySelectorAll('button') ?? [])]
    const button = buttons.find((node) => (node.ariaLabel ?? node.textContent.trim()) === wanted)
    if (!button) throw new Error(`No button is called ${wanted}`)

    await painted()
    const start = performance.now()
    button.click()
    do {
      await painted()
      if (performance.now() - start > 10_000) throw new Error(`${wanted} led nowhere`)
    } while (top() === from)
    return performance.now() - start
  }, name)
}

async function openEmptyPage({ browser, developer }: Bench) {
  const phone = await openPhone(browser)
  await phone.page.goto(`${developer.url}#/pages/developer/empty`, { waitUntil: 'networkidle' })
  await phone.page.getByRole('button', { name: 'small' }).waitFor()
  // A real touch, so that the history is written as it is for a user.
  await phone.page.touchscreen.tap(200, 700)
  return phone
}

export async function measureMoves(bench: Bench): Promise<Row[]> {
  const { page, close } = await openEmptyPage(bench)
  const timeOf = (name: string) => rest().then(() => move(page, name))
  const times = await bench.repeat(async () => ({
    openEmpty: await timeOf('empty'),
    closeEmpty: await timeOf('back'),
    openSmall: await timeOf('small'),
    closeSmall: await timeOf('返回'),
  }))
  await close()
  return [
    {
      name: 'Tap to a painted small page',
      value: times.openSmall,
      unit: 'ms',
      floor: times.openEmpty,
      limit: 2,
    },
    { name: 'And back', value: times.closeSmall, unit: 'ms', floor: times.closeEmpty, limit: 2 },
  ]
}

interface HeapSnapshot {
  snapshot: { meta: { node_fields: string[]; node_types: [string[]] } }
  nodes: number[]
}

/** The bytes of the heap that are compiled code. They grow as the engine optimises what runs often. */
async function codeSize(devTools: CDPSession): Promise<number> {
  let text = ''
  const collect = ({ chunk }: { chunk: string }) => (text += chunk)
  devTools.on('HeapProfiler.addHeapSnapshotChunk', collect)
  await devTools.send('HeapProfiler.takeHeapSnapshot')
  devTools.off('HeapProfiler.addHeapSnapshotChunk', collect)

  const { snapshot, nodes } = JSON.parse(text) as HeapSnapshot
  const { node_fields: fields, node_types: types } = snapshot.meta
  let size = 0
  for (let at = 0; at < nodes.length; at += fields.length) {
    if (nodes[at] === types[0].indexOf('code')) size += nodes[at + fields.indexOf('self_size')] ?? 0
  }
  return size
}

/** What the page holds once the garbage is gone. The heap is in KB, with and without the code that the engine has compiled. */
async function usageOf(devTools: CDPSession) {
  await devTools.send('HeapProfiler.collectGarbage')
  const heap = (await devTools.send('Runtime.getHeapUsage')).usedSize / 1000
  const data = heap - (await codeSize(devTools)) / 1000
  return { heap, data, ...(await devTools.send('Memory.getDOMCounters')) }
}

export async function measureLeaks(bench: Bench): Promise<Row[]> {
  const { page, devTools, close } = await openEmptyPage(bench)

  async function usageAfter(pages: number) {
    for (let count = 0; count < pages; count++) {
      await move(page, 'small')
      await move(page, '返回')
    }
    return usageOf(devTools)
  }

  // The first pages are not counted: they fetch files and fill caches, and the engine compiles what runs often.
  const before = await usageAfter(220)
  const after = await usageAfter(200)
  await close()
  const row = (name: string, key: keyof typeof after, unit = ''): Row => {
    return { name, value: after[key], unit, floor: before[key], limit: 1.05 }
  }
  return [
    row('Heap after 200 pages', 'heap', 'KB'),
    row('  without compiled code', 'data', 'KB'),
    row('Listeners after 200 pages', 'jsEventListeners'),
    row('Elements after 200 pages', 'nodes'),
  ]
}
