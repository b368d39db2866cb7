import { paint, type Drawing } from './drawing'

async function draw(file: Blob, { fit, quality }: Drawing): Promise<Blob> {
  const picture = await createImageBitmap(file)
  const canvas = new OffscreenCanvas(1, 1)
  paint(picture, canvas, fit)
  picture.close()
  return canvas.convertToBlob({ type: 'image/jpeg', quality }).finally(() => (canvas.width = 0))
}

addEventListener('message', ({ data }: MessageEvent<[Blob, Drawing]>) => {
  void draw(...data)
    .catch(() => undefined)
    .then((jpeg) => postMessage(jpeg))
})
