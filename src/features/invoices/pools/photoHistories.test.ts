// Random histories of photographed invoices that go into a pool over a bad network. HISTORIES=20000 lets it run longer, and
// FIRST_SEED=17 begins with the history that has failed.
import { expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { SECOND } from '@/lib'
import type { PoolType } from '@/server'
import { definePages, relaunch, usePage } from '@/shell'
import { drawFrom, settle, startApp, type SentRequest } from '@/testing'
import { usePool } from './usePool'
import { usePoolPhotos } from './usePoolPhotos'

const HISTORIES = Number(import.meta.env.HISTORIES ?? 40)
const FIRST_SEED = Number(import.meta.env.FIRST_SEED ?? 1)
const FATES = ['answered', 'refused', 'lost', 'unanswered', 'unanswered', 'silent', 'late'] as const

/** Takes each picture as it is. */
const Cropper = defineComponent(() => {
  const { close, message } = usePage('pages/cropper/index')
  void Promise.resolve().then(() => close(message?.picture))
  return () => null
})

/** A photo that jsdom can read. */
const takePhoto = (name: string): File =>
  Object.assign(new File([name], name), {
    slice: () => ({ arrayBuffer: () => Promise.resolve(new ArrayBuffer(4)) }),
  })

async function playHistory(seed: number): Promise<void> {
  const draw = drawFrom(seed)
  const steps = [`FIRST_SEED=${seed}`]
  const about = () => steps.join('\n')
  /** The addresses of the photos, as they have come into the pool. */
  const pool: string[] = []
  const pool_type: PoolType = draw(2) === 0 ? '1' : '2'
  /** If the server takes a photo twice, the app has to see what is in the pool. */
  const takesTwice = draw(2) === 0
  let isLineWeak = false
  let photos!: ReturnType<typeof usePoolPhotos>

  vi.stubGlobal(
    'XMLHttpRequest',
    class {
      upload = {}
      status = 0
      onloadend?: () => void
      open = () => undefined
      abort = () => this.onloadend?.()
      send() {
        if (!isLineWeak || draw(4) > 0) this.status = 200
        setTimeout(() => this.onloadend?.(), draw(3) * SECOND)
      }
    },
  )
  const app = await startApp(
    () => (photos = usePoolPhotos(usePool({ pool_type, group_type: pool_type === '1' ? 2 : -1 }), '1')),
  )
  definePages({ 'pages/cropper/index': { settings: {}, component: Cropper } })

  async function answer(request: SentRequest): Promise<void> {
    const path = new URL(request.url).pathname
    const body = request.body as { file_url: string[]; url: string }
    if (path === '/application/ticket/pool') {
      const fate = FATES[draw(FATES.length)] ?? 'lost'
      steps.push(fate)
      if (fate === 'refused') return request.answer({ code: 0, msg: '系统繁忙' })
      const take = () =>
        void pool.unshift(...body.file_url.filter((url) => takesTwice || !pool.includes(url)))
      if (fate === 'late') setTimeout(take, draw(20) * SECOND)
      else if (fate !== 'lost') take()
      if (fate === 'answered') await request.answer({ code: 1, msg: `识别成功${body.file_url.length}张` })
      else if (fate !== 'silent') await request.fail()
    } else if (isLineWeak && !(takesTwice && path.endsWith('/pool_group')) && draw(3) === 0)
      await request.fail()
    else if (path === '/application/ticket/pool_group') {
      const list = pool
        .slice(0, 15)
        .map((ticket_url, index) => ({ id: String(pool.length - index), ticket_url }))
      const groups = [{ name: '2026年05月', num: pool.length, total: '1' }]
      await request.answer({
        code: 1,
        data: pool_type === '1' ? groups : { list, total: pool.length, last_page: 9 },
      })
    } else
      await request.answer({
        code: 1,
        data: { accessKeySecret: 'x', accessKeyId: 'x', stsToken: 'x', ...body },
      })
  }

  /** How often a photo is in the pool. The address of a stored photo ends with its name. */
  const timesOf = (name: string) => pool.filter((url) => url.endsWith(name)).length

  /** What is still to get into the pool. */
  let awaited: string[]

  async function serve(): Promise<void> {
    await settle()
    for (const request of app.sent.splice(0)) await answer(request)
    for (const text of app.dialogs()) {
      steps.push(text)
      // Whatever is late has arrived before somebody goes on.
      await vi.advanceTimersByTimeAsync(20 * SECOND)
      expect(text, about()).not.toContain('再提交')
      if (text.includes('是否放弃本次操作')) await app.tap('取消')
      else if (!text.includes('放弃')) await app.tap('确认')
      else {
        const isGivenUp = draw(6) === 0
        if (isGivenUp) awaited = []
        await app.tap(isGivenUp ? '放弃' : '重试')
      }
    }
  }

  for (let batch = 0; batch < 3; batch++) {
    relaunch('pages/index')
    await serve()
    const names = Array.from({ length: 1 + draw(3) }, (_, index) => `${batch}${index}.jpg`)
    steps.push(`photograph ${names.join()}`)
    isLineWeak = draw(3) > 0
    awaited = names
    await photos.onCropStart(names.map(takePhoto))
    for (let idle = 0; idle < 25; idle++) {
      await serve()
      await vi.advanceTimersByTimeAsync(SECOND)
      if (document.body.querySelector('.mask') || app.dialogs().length > 0) idle = 0
    }
    isLineWeak = false
    expect(awaited.map(timesOf), about()).toEqual(awaited.map(() => 1))
  }
}

test.each(Array.from({ length: HISTORIES }, (_, index) => FIRST_SEED + index))(
  'history %i: each photo gets into the pool, and once',
  playHistory,
)
