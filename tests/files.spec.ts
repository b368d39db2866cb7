import { randomBytes } from 'node:crypto'
import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import type { TestServer } from '../service/testServer.ts'
import { DEMO_PEOPLE, expect, test } from './fixtures.ts'
import { drawPicture, drawUprightPhoto, lookAt } from './pictures.ts'

test.use({ build: 'developer' })

test.beforeEach(async ({ app, server }) => {
  // The demonstration records' files would be counted with those that arrive.
  server.world.files = []
  server.world.bucket.objects.clear()
  await app.storeSession(DEMO_PEOPLE.foreman)
  await app.open('#/pages/developer/files')
  await expect(app.heading('现场照片')).toBeVisible()
})

const SMALL = { width: 400, height: 300 }
const pdf = (name: string, size: number) => ({ name, mimeType: 'application/pdf', buffer: randomBytes(size) })
const grid = (page: Page) => page.getByRole('region', { name: '现场照片' })
const failed = (page: Page) => page.getByRole('region', { name: '上传失败的文件' })
const storedUrl = ({ world }: TestServer, ending: string) =>
  world.files.find(({ key }) => key.endsWith(ending))?.url ?? ''

async function choose(page: Page, button: string, files: ReturnType<typeof pdf>[]) {
  const chooser = page.waitForEvent('filechooser')
  // On Android, the sheet of an earlier choice may still be sliding away.
  await page.getByRole('button', { name: button, exact: true }).first().click()
  await (await chooser).setFiles(files)
}

async function addToGrid(page: Page, item: string, files: ReturnType<typeof pdf>[]) {
  await grid(page).getByRole('button', { name: '添加图片' }).click()
  await choose(page, item, files)
}

test('a photo, a drawing and a video with awkward names go up and open again', async ({
  app,
  page,
  server,
}) => {
  const photo = await drawUprightPhoto(page, '1#楼 进度50%.jpg', { width: 900, height: 1200 })
  const drawing = await drawPicture(page, '图纸?.png', { width: 800, height: 600 })
  const video = {
    name: '浇筑 #2.webm',
    mimeType: 'video/webm',
    buffer: readFileSync('tests/files/clip.webm'),
  }
  await addToGrid(page, '选择图片', [photo, drawing])
  await expect(grid(page)).toContainText('已上传 2 个')
  await addToGrid(page, '选择视频', [video])
  await expect(grid(page)).toContainText('正在上传 0 个，已上传 3 个')

  const photoUrl = storedUrl(server, '1_楼 进度50_.jpg')
  expect(await lookAt(page, photoUrl)).toEqual({ width: 900, height: 1200, top: 'red', bottom: 'grey' })
  expect((await (await page.request.get(photoUrl)).body()).length).toBeLessThan(photo.buffer.length / 5)
  expect(await lookAt(page, storedUrl(server, '图纸_.png'))).toMatchObject({ bottom: 'white' })
  expect(server.requests('/oss/upload/index').map(({ token }) => token)).toEqual(['', '', ''])

  await grid(page).getByRole('button', { name: '播放视频' }).click()
  await expect(page.locator('video')).toHaveJSProperty('duration', 2)
  await app.goBack()
  await expect(page.locator('video')).toHaveCount(0)

  await grid(page).getByRole('button', { name: '查看第2张' }).click()
  await expect(page.getByText('2 / 3')).toBeVisible()
  await app.tap('关闭')
  await grid(page).getByRole('button', { name: '删除第1张' }).click()
  await expect(grid(page)).toContainText('已上传 2 个')
})

test('a picture that the network has lost comes by itself', async ({ page }) => {
  await addToGrid(page, '选择图片', [await drawPicture(page, 'a.jpg', SMALL)])
  await page.route(/a\.jpg$/, (route) => route.abort(), { times: 1 })
  await grid(page).getByRole('button', { name: '查看第1张' }).click()
  const picture = page.getByRole('dialog', { name: '图片预览' }).getByAltText('图片')
  await expect(picture).toHaveJSProperty('naturalWidth', SMALL.width)
})

for (const [what, fault, times, wholeCount] of [
  ['was lost on the way', { drop: true }, 1, 0],
  ['is not to be had', { refuse: { code: 400, msg: 'BadRequest' } }, 2, 1],
] as const) {
  test(`a photo whose small copy ${what} is fetched whole ${wholeCount} times`, async ({ page, server }) => {
    const whole: string[] = []
    page.on('request', (request) => request.url().endsWith('a.jpg') && whole.push(request.method()))
    for (let time = 0; time < times; time++) server.spoil('bucket GET', fault)
    await addToGrid(page, '选择图片', [await drawPicture(page, 'a.jpg', SMALL)])
    await expect(grid(page).locator('img')).toHaveJSProperty('naturalWidth', SMALL.width)
    expect(whole).toHaveLength(wholeCount)
  })
}

test('without drawing in workers, a photo still goes up small and upright', async ({ page, server }) => {
  const photo = await drawUprightPhoto(page, 'a.jpg', { width: 900, height: 1200 })
  await page.evaluate('kept = OffscreenCanvas; delete window.OffscreenCanvas')
  await addToGrid(page, '拍照', [photo])
  await expect(grid(page)).toContainText('已上传 1 个')
  await page.evaluate('void (window.OffscreenCanvas = kept)')
  expect(await lookAt(page, storedUrl(server, 'a.jpg'))).toMatchObject({ height: 1200, top: 'red' })
  expect([...server.world.bucket.objects.values()][0]?.content.length).toBeLessThan(photo.buffer.length / 5)
})

test('a photo goes up from a phone whose clock is a year slow', async ({ page }) => {
  await page.clock.setSystemTime(Date.now() - 365 * 86_400_000)
  await addToGrid(page, '选择图片', [await drawPicture(page, 'a.jpg', SMALL)])
  await expect(grid(page)).toContainText('已上传 1 个')
})

test('an empty file and one too large for the storage are refused, and the others go up', async ({
  app,
  page,
  server,
}) => {
  const empty = { ...pdf('空.jpg', 0), mimeType: 'image/jpeg' }
  await addToGrid(page, '选择图片', [empty, await drawPicture(page, 'a.jpg', SMALL)])
  await expect(app.toast).toHaveText('文件无法读取，请重新拍摄或选择')
  await expect(grid(page)).toContainText('正在上传 0 个，已上传 1 个')
  await page.evaluate('quenvoroSettings.ossConfig.maxSize = 2 ** 20')
  await addToGrid(page, '选择视频', [{ ...pdf('巡查.mp4', 2 ** 20 + 1), mimeType: 'video/mp4' }])
  await expect(app.toast).toHaveText('单个文件请勿超过1MB')
  expect(server.requests('bucket POST')).toHaveLength(1)
})

test('what only claims to be a picture goes up unchanged', async ({ page, server }) => {
  const broken = { ...pdf('坏图.jpg', 300_000), mimeType: 'image/jpeg' }
  broken.buffer.set([0xff, 0xd8, 0xff])
  await addToGrid(page, '选择图片', [broken])
  await expect(grid(page)).toContainText('已上传 1 个')
  expect((await (await page.request.get(storedUrl(server, '坏图.jpg'))).body()).equals(broken.buffer)).toBe(
    true,
  )
})

test('the limit holds although the chooser ignores it, and one that has failed keeps its place', async ({
  app,
  page,
  server,
}) => {
  const picture = await drawPicture(page, 'a.jpg', SMALL)
  server.spoil('bucket POST', { drop: true })
  await addToGrid(page, '选择图片', Array<typeof picture>(10).fill(picture))
  await expect(grid(page)).toContainText('正在上传 0 个，已上传 8 个')
  await grid(page).getByRole('button', { name: '添加图片' }).click()
  await expect(app.dialog).toContainText('最多上传9张图片/视频')
  await app.tap('我知道了')
  await app.tap('重试')
  await expect(grid(page)).toContainText('正在上传 0 个，已上传 9 个')
})

for (const [what, path, fault] of [
  ['the storage refuses', 'bucket POST', { refuse: { code: 403, msg: 'AccessDenied' } }],
  ['the connection breaks', 'bucket POST', { drop: true }],
  ['no credentials come', '/oss/upload/index', { garble: true }],
] as const) {
  test(`when ${what}, that picture fails aloud and the others arrive`, async ({ app, page, server }) => {
    const picture = await drawPicture(page, 'a.jpg', SMALL)
    server.spoil(path, fault)
    await addToGrid(page, '选择图片', [picture, picture, picture])
    await expect(app.toast).toHaveText('上传失败，请重试')
    await expect(grid(page)).toContainText('正在上传 0 个，已上传 2 个')
    expect(new Set(server.world.files.map(({ key }) => key)).size).toBe(2)
    await app.tap('重试')
    await expect(grid(page)).toContainText('正在上传 0 个，已上传 3 个')
  })
}

test('an upload that stands still for a minute ends', async ({ app, page, server }) => {
  await page.clock.install()
  server.spoil('bucket POST', { delay: new Promise(() => undefined) })
  await addToGrid(page, '选择图片', [await drawPicture(page, 'a.jpg', SMALL)])
  await expect.poll(() => server.requests('bucket POST')).toHaveLength(1)
  await expect(async () => {
    await page.clock.fastForward('01:00')
    await expect(app.toast).toHaveText('上传失败，请重试', { timeout: 1000 })
  }).toPass()
  await expect(grid(page)).toContainText('正在上传 0 个，已上传 0 个')
})

test('a crop arrives once, "取消" sends the whole picture, and Back nothing', async ({
  app,
  page,
  server,
}) => {
  const photo = await drawUprightPhoto(page, '发票.jpg', { width: 600, height: 800 })
  async function openCropper() {
    await app.tap('拍照识别')
    await choose(page, '从相册中选', [photo])
    await expect(app.heading('请裁剪掉与识别内容无关的部分')).toBeVisible()
    await expect(page.getByRole('progressbar')).toBeHidden()
  }

  await openCropper()
  await app.goBack()
  await openCropper()
  await page.getByRole('radio', { name: '16:9' }).click()
  await app.button('确定').dblclick()
  await expect(grid(page)).toContainText('已上传 1 个')
  await openCropper()
  await app.tap('取消')
  await expect(grid(page)).toContainText('正在上传 0 个，已上传 2 个')

  const [cropped, whole, ...more] = await Promise.all(server.world.files.map(({ url }) => lookAt(page, url)))
  expect((cropped?.width ?? 0) / (cropped?.height ?? 1)).toBeCloseTo(16 / 9, 1)
  expect([cropped?.top, cropped?.bottom]).toEqual(['red', 'grey'])
  expect([whole, more]).toEqual([{ width: 600, height: 800, top: 'red', bottom: 'grey' }, []])
})

test.describe('attachments', () => {
  const layer = (page: Page) => page.getByRole('dialog', { name: '上传附件' })

  test('go up in parts; a document unchanged, pictures reduced', async ({ app, page, server }) => {
    const contract = pdf('合同 #1 100%.v2.pdf', 900_000)
    const photo = await drawUprightPhoto(page, '现场.jpg', { width: 1200, height: 1600 })
    const drawing = await drawPicture(page, '图纸.png', SMALL)
    await choose(page, '添加附件', [contract, { ...contract, name: '病毒.exe' }])
    await expect(app.toast).toContainText('存在不支持的文件格式')

    await choose(page, '选择文件', [contract, photo, drawing])
    await expect(layer(page)).toContainText('上传成功')
    await expect(layer(page)).toBeHidden()

    const addressOf = async (name: string) =>
      (await page.getByRole('link', { name }).getAttribute('href')) ?? ''
    expect(await addressOf(contract.name)).toMatch(/\/flow\/11\/\d{6}\/\d{14,15}\.pdf$/)
    const fetched = await page.request.get(await addressOf(contract.name))
    expect((await fetched.body()).equals(contract.buffer)).toBe(true)
    expect(await lookAt(page, await addressOf(photo.name))).toEqual({
      width: 600,
      height: 800,
      top: 'red',
      bottom: 'grey',
    })
    expect(await lookAt(page, await addressOf(drawing.name))).toMatchObject({ ...SMALL, bottom: 'white' })
    expect(server.requests('/oss/file/save').map(({ fields }) => fields)).toContainEqual(
      expect.objectContaining({
        size: 900_000,
        originalName: expect.stringContaining(contract.name),
      }),
    )
  })

  for (const [what, path, fault] of [
    ['refused', 'bucket PUT', { refuse: { code: 403, msg: 'AccessDenied' } }],
    ['cut off', 'bucket PUT', { drop: true }],
    ['not registered', '/oss/file/save', { refuse: { code: 0, msg: '上传失败，请重试' } }],
  ] as const) {
    test(`one that is ${what} is kept and sent again, and the other arrives`, async ({
      app,
      page,
      server,
    }) => {
      server.spoil(path, fault)
      await choose(page, '添加附件', [pdf('甲.pdf', 600_000), pdf('乙.pdf', 600_000)])
      if (path === 'bucket PUT') await expect(app.toast).toHaveText('上传失败，请重试')
      else await app.confirm('上传失败，请重试')
      await expect(layer(page)).toBeHidden()
      await expect(failed(page).getByRole('listitem')).toHaveText([/^[甲乙]\.pdf上传失败$/])
      await expect(page.getByRole('link')).toHaveCount(1)
      await app.tap('重试')
      await expect(page.getByRole('link')).toHaveCount(2)
      await expect(failed(page)).toBeHidden()
    })
  }

  for (const [what, path, fault] of [
    ['one of its parts', 'bucket PUT', { drop: true }],
    ['Back, while a part is on its way', 'bucket PUT', { delay: new Promise(() => {}) }],
    ['the last answer', 'bucket POST', { drop: true, afterEffect: true }],
  ] as const) {
    test(`a large one goes on where it was cut off: ${what}`, async ({ app, page, server }) => {
      const contract = pdf('合同.pdf', 1_000_000)
      // The first requests pass: POST begins the upload, and PUT brings one part of ten.
      for (let request = 0; request < (path === 'bucket PUT' ? 8 : 1); request++) server.spoil(path, {})
      server.spoil(path, fault)
      await choose(page, '添加附件', [contract])
      if ('delay' in fault) {
        await expect(layer(page)).toContainText('努力上传中..81%')
        await app.goBack()
      }
      await expect(failed(page)).toBeVisible()
      const before = server.requests('bucket PUT').length
      await app.tap('重试')
      const fetched = await page.request.get(
        (await page.getByRole('link', { name: contract.name }).getAttribute('href')) ?? '',
      )
      expect((await fetched.body()).equals(contract.buffer)).toBe(true)
      if (path === 'bucket PUT') expect(server.requests(path).length - before).toBeLessThan(5)
    })
  }

  test('one that a locked phone has cut off goes on by itself', async ({ app, page, server }) => {
    await page.clock.install()
    const delay = new Promise(() => {})
    for (const fault of [{ delay }, { delay }, {}, {}, { delay }, { delay }])
      server.spoil('bucket PUT', fault)
    await choose(page, '添加附件', [pdf('合同.pdf', 600_000)])
    await expect.poll(() => server.requests('bucket PUT')).toHaveLength(2)
    await app.lockAndUnlock(20_000)
    await expect.poll(() => server.requests('bucket PUT')).toHaveLength(6)
    // The line may still be weak. Then the two parts that have arrived need not go up again.
    server.spoil('/oss/upload/index', { drop: true })
    await app.lockAndUnlock(20_000)
    await app.tap('重试')
    await expect(page.getByRole('link', { name: '合同.pdf' })).toBeVisible()
    expect(server.requests('bucket PUT')).toHaveLength(10)
    expect(server.world.bucket.objects.size).toBe(1)
  })

  test('Back during an upload keeps each file that has not arrived', async ({ app, page, server }) => {
    server.spoil('bucket PUT', { refuse: { code: 403, msg: 'AccessDenied' } })
    const delay = new Promise(() => {})
    for (let part = 0; part < 6; part++) server.spoil('bucket PUT', { delay })
    await choose(page, '添加附件', [pdf('甲.pdf', 600_000), pdf('乙.pdf', 600_000)])
    await expect(layer(page)).toContainText('上传失败')
    await app.goBack()
    await expect(failed(page).getByRole('listitem')).toHaveCount(2)
    await app.goBack()
    await expect(app.dialog).toContainText('是否放弃本次操作')
  })

  test('the layer waits for the last one, and a cancelled one never arrives', async ({
    app,
    page,
    server,
  }) => {
    let release!: (value?: unknown) => void
    server.spoil('bucket POST', { delay: new Promise((resolve) => (release = resolve)) })
    await choose(page, '添加附件', [pdf('大.pdf', 600_000), pdf('小.pdf', 60_000)])
    await expect(layer(page)).toContainText('努力上传中..9%')
    await app.tap('取消')
    await expect(app.toast).toHaveText('已取消上传')
    await expect(layer(page)).toBeHidden()

    release()
    await choose(page, '添加附件', [pdf('后来.pdf', 600_000)])
    await expect(page.getByRole('link')).toHaveText(['小.pdf', '后来.pdf'])
    expect(server.world.bucket.objects.size).toBe(2)
  })
})
