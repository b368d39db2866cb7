// Pictures for tests and the benchmark, drawn and read by the browser.
import encodeQR from 'qr'
import type { Page } from '@playwright/test'

/** An Exif block that says: turn this a quarter to the right. */
const TURNED = Buffer.from('ffe100224578696600004d4d002a00000008000101120003000000010006000000000000', 'hex')

/** Red on the left; on the right grain like a photo's, or nothing in a PNG's lower half. */
export async function drawPicture(page: Page, name: string, size: { width: number; height: number }) {
  const mimeType = name.endsWith('.png') ? 'image/png' : 'image/jpeg'
  const dataUrl = await page.evaluate(
    ({ width, height, type }) => {
      const canvas = Object.assign(document.createElement('canvas'), { width, height })
      const context = canvas.getContext('2d') as CanvasRenderingContext2D
      const grain = context.createImageData(width, type === 'image/png' ? height / 2 : height)
      for (let at = 0; at < grain.data.length; at++)
        grain.data[at] = at % 4 === 3 ? 255 : 100 + Math.random() * 50
      context.putImageData(grain, 0, 0)
      context.fillStyle = 'red'
      context.fillRect(0, 0, width / 2, height)
      return canvas.toDataURL(type, 0.95)
    },
    { ...size, type: mimeType },
  )
  return { name, mimeType, buffer: Buffer.from(dataUrl.slice(dataUrl.indexOf(',')), 'base64') }
}

/** As a phone held upright stores it: lying on its side, with a note. Shown, its red half is the upper one. */
export async function drawUprightPhoto(
  page: Page,
  name: string,
  { width, height }: { width: number; height: number },
) {
  const { buffer, ...file } = await drawPicture(page, name, { width: height, height: width })
  return { ...file, buffer: Buffer.concat([buffer.subarray(0, 2), TURNED, buffer.subarray(2)]) }
}

/** The size of the picture at an address, and what its upper and lower right corners show. */
export function lookAt(page: Page, address: string) {
  return page.evaluate(async (src) => {
    // On a phone the storage has another origin.
    const picture = Object.assign(new Image(), { crossOrigin: 'anonymous', src })
    await picture.decode()
    const { width, height } = picture
    const context = new OffscreenCanvas(width, height).getContext('2d') as OffscreenCanvasRenderingContext2D
    context.drawImage(picture, 0, 0)
    const [top, bottom] = [4, height - 4].map((y) => {
      const [red = 0, green = 0] = context.getImageData(width - 4, y, 1, 1).data
      if (red < 200) return red < 50 ? 'black' : 'grey'
      return green < 50 ? 'red' : 'white'
    })
    return { width, height, top, bottom }
  }, address)
}

export const qrPicture = (text: string) => Buffer.from(encodeQR(text, 'gif', { scale: 8 }))
