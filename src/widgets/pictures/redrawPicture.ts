// A 12-megapixel photo takes 48 MB once decoded. So pictures are drawn one at a time, in a worker that ends
// with the last of them: the page does not pause, and the memory goes with the worker.
import { MINUTE } from '@/lib'
import { paint, type Drawing } from './drawing'

let queue: Promise<unknown> = Promise.resolve()
let waiting = 0
let worker: Worker | undefined

function endWorker(): void {
  worker?.terminate()
  worker = undefined
}

function drawInWorker(file: Blob, drawing: Drawing): Promise<Blob | undefined> {
  let timer: ReturnType<typeof setTimeout> | undefined
  return new Promise<Blob | undefined>((resolve, reject) => {
    worker ??= new Worker(new URL('./drawing.worker.ts', import.meta.url), { type: 'module' })
    worker.onmessage = ({ data }: MessageEvent<Blob | undefined>) => resolve(data)
    worker.onerror = reject
    // A worker that is killed for its memory says nothing.
    timer = setTimeout(reject, MINUTE)
    worker.postMessage([file, drawing])
  }).finally(() => clearTimeout(timer))
}

async function drawOnPage(file: Blob, { fit, quality }: Drawing): Promise<Blob | null> {
  const picture = new Image()
  const canvas = document.createElement('canvas')
  picture.src = URL.createObjectURL(file)
  try {
    await picture.decode()
    paint(picture, canvas, fit)
    return await new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', quality))
  } finally {
    URL.revokeObjectURL(picture.src)
    canvas.width = 0
  }
}

function draw(file: Blob, drawing: Drawing): Promise<Blob | null | undefined> {
  // Safari draws in workers from 16.4 on.
  if (typeof OffscreenCanvas === 'undefined') return drawOnPage(file, drawing)
  return drawInWorker(file, drawing).catch(() => {
    endWorker()
    return drawOnPage(file, drawing)
  })
}

/** The picture as an upright JPEG under its own name, or nothing when it cannot be drawn. */
export async function redrawPicture(file: File, drawing: Drawing): Promise<File | undefined> {
  waiting++
  const turn = queue.then(() => draw(file, drawing)).catch(() => undefined)
  queue = turn.then(() => --waiting === 0 && endWorker())
  const jpeg = await turn
  return jpeg ? new File([jpeg], file.name, { type: 'image/jpeg' }) : undefined
}
