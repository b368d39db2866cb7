// How a picture is drawn anew. This runs in a worker, and on the page where a worker cannot draw.
export interface Drawing {
  /**
   * "legible": enough for a screen, and to read an ID card. "reduced": smaller the wider it is. "avatar": its middle square,
   * 100 px wide.
   */
  fit: 'whole' | 'legible' | 'reduced' | 'avatar'
  /** Of the JPEG, from 0 to 1. */
  quality: number
}

interface Size {
  width: number
  height: number
}

const AVATAR_SIZE = 100
/** An iPhone draws no larger picture. So each of its photos of 24 megapixels would go up as it is. */
const MOST_PIXELS = 4096 ** 2
/** In a request, a photo of more would outgrow the 1 MB that many servers and firewalls take. */
const LEGIBLE_PIXELS = 2000 ** 2
/** From this width on, a picture shrinks by this divisor. */
const REDUCTIONS = [
  [4000, 6],
  [3000, 5],
  [2000, 3],
  [1000, 2],
] as const

export function targetSize({ width, height }: Size, fit: Drawing['fit']): Size {
  if (fit === 'avatar') return { width: AVATAR_SIZE, height: AVATAR_SIZE }
  const reduction = fit === 'reduced' ? (REDUCTIONS.find(([from]) => width >= from)?.[1] ?? 1) : 1
  const mostPixels = fit === 'legible' ? LEGIBLE_PIXELS : MOST_PIXELS
  const divisor = Math.max(reduction, Math.sqrt((width * height) / mostPixels))
  return { width: Math.floor(width / divisor), height: Math.max(Math.floor(height / divisor), 1) }
}

export function paint(
  picture: ImageBitmap | HTMLImageElement,
  canvas: OffscreenCanvas | HTMLCanvasElement,
  fit: Drawing['fit'],
): void {
  const { width, height } = Object.assign(canvas, targetSize(picture, fit))
  // In memory, not on the graphics chip, which the page needs for its own frames.
  const context = canvas.getContext('2d', { willReadFrequently: true }) as CanvasRenderingContext2D | null
  if (!context) throw new Error('The picture is too large to draw')
  // JPEG knows no transparency and would make it black.
  context.fillStyle = 'white'
  context.fillRect(0, 0, width, height)
  context.imageSmoothingQuality = 'high'
  const scale = Math.max(width / picture.width, height / picture.height)
  const [drawnWidth, drawnHeight] = [picture.width * scale, picture.height * scale]
  context.drawImage(picture, (width - drawnWidth) / 2, (height - drawnHeight) / 2, drawnWidth, drawnHeight)
}
