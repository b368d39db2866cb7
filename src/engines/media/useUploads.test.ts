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

test('a save waits for every upload, also for one that starts meanwhile, and learns of a failure', async () => {
  const { app, uploads, stores } = await startUploads()
  void uploads.upload([file, file])
  const save = vi.fn()
  void uploads.whenUploaded().then(save)
  void uploads.upload([file])

  stores[0]?.reject(new RequestFailure({}, true))
  stores[1]?.resolve()
  await settle()
  expect([uploads.runningCount.value, app.hasMask(), save.mock.calls]).toEqual([1, true, []])

  stores[2]?.resolve()
  await settle()
  expect([uploads.runningCount.value, app.hasMask(), save.mock.calls]).toEqual([0, false, [[false]]])
  expect(await uploads.whenUploaded()).toBe(true)
})

test('uploads are aborted with their page', async () => {
  const { uploads, stores } = await startUploads()
  void uploads.upload([file])
  relaunch('pages/login/index')
  await settle()
  expect(stores[0]?.signal.aborted).toBe(true)
})
