import { expect, test, vi } from 'vitest'
import { RequestFailure } from '@/server'
import { relaunch } from '@/shell'
import { settle, startApp } from '@/testing'
import { useUploads } from './useUploads'

async function startUploads() {
  const stores: {
    resolve: (value?: unknown) => void
    reject: (error: Error) => void
    signal: AbortSignal
  }[] = []
  let uploads!: ReturnType<typeof useUploads>
  const app = await startApp(() => {
    uploads = useUploads(
      (_file, signal) => new Promise((resolve, reject) => stores.push({ resolve, reject, signal })),
      '上传中',
    )
  })
  return { app, uploads, stores }
}

const file = new File(['x'], 'a.pdf')

test('a save waits for every upload, also for one that starts meanwhile, and never goes without a failed one', async () => {
  const { app, uploads, stores } = await startUploads()
  const [photo, plan] = [new File(['x'], 'a.jpg'), new File(['xy'], 'b.pdf')]
  const save = vi.fn()
  const trySave = () => void uploads.whenUploaded().then(save)
  void uploads.upload([photo])
  trySave()
  void uploads.upload([plan])
  await settle()

  stores[0]?.reject(new RequestFailure({}, true))
  await settle()
  expect([uploads.runningCount.value, app.hasMask(), save.mock.calls]).toEqual([1, true, []])
  stores[1]?.resolve()
  await settle()
  expect([uploads.runningCount.value, app.hasMask(), save.mock.calls]).toEqual([0, false, [[false]]])
  expect(uploads.failed.files.value).toEqual([photo])

  trySave()
  await settle()
  stores[2]?.resolve()
  await settle()
  expect([stores.length, uploads.failed.files.value, save.mock.calls]).toEqual([3, [], [[false], [true]]])
})

test('a failed file that is chosen again, or given up, is not sent twice', async () => {
  const { uploads, stores } = await startUploads()
  // An iPhone gives the same name to all photos that it takes.
  const [photo, other] = [new File(['x'], 'image.jpg'), new File(['xy'], 'image.jpg')]
  void uploads.upload([photo, other])
  await settle()
  for (const store of stores) store.reject(new RequestFailure({}, true))
  await settle()
  void uploads.upload([new File(['x'], 'image.jpg')])
  expect(uploads.failed.files.value).toEqual([other])
  uploads.failed.drop(other)
  await settle()
  stores[2]?.resolve()
  expect(await uploads.whenUploaded()).toBe(true)
  expect(stores).toHaveLength(3)
})

test('uploads are aborted with their page, and the save that waited for them is not sent', async () => {
  const { uploads, stores } = await startUploads()
  void uploads.upload([file])
  const isAllThere = uploads.whenUploaded()
  relaunch('pages/login/index')
  await settle()
  expect(stores[0]?.signal.aborted).toBe(true)
  stores[0]?.reject(new RequestFailure({}, true))
  expect(await isAllThere).toBe(false)
})

test('a third file waits until one of the first two has ended, also by a failure', async () => {
  const { uploads, stores } = await startUploads()
  const haveArrived = uploads.upload([file, file, file])
  await settle()
  expect(stores).toHaveLength(2)
  stores[0]?.reject(new RequestFailure({}, true))
  await settle()
  expect(stores).toHaveLength(3)
  for (const { resolve } of stores) resolve()
  expect(await haveArrived).toBe(false)
})
