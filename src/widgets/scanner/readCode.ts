import decodeQR from 'qr/decode.js'

/** In px. A photo has far more than a code needs. */
const LONGEST_SIDE = 1600

const canvas = document.createElement('canvas')

/** The text of the QR code in a picture or in a camera's frame. A frame is only glanced at: another will come. */
export function readCode(source: HTMLImageElement | HTMLVideoElement): string | undefined {
  const isFrame = source instanceof HTMLVideoElement
  const [width, height] = isFrame ? [source.videoWidth, source.videoHeight] : [source.width, source.height]
  const scale = Math.min(LONGEST_SIDE / Math.max(width, height), 1)
  Object.assign(canvas, { width: width * scale, height: height * scale })
  const context = canvas.getContext('2d', { willReadFrequently: true })
  if (!context) return undefined
  try {
    // What is transparent would be read as black.
    context.fillStyle = 'white'
    context.fillRect(0, 0, canvas.width, canvas.height)
    context.drawImage(source, 0, 0, canvas.width, canvas.height)
    const pixels = context.getImageData(0, 0, canvas.width, canvas.height)
    return decodeQR(pixels, isFrame ? {} : { effort: Infinity, timeLimit: 2000 })
  } catch {
    return undefined
  }
}
