import { onScopeDispose } from 'vue'
import { debounce } from '@/lib'
import { openForResult, type Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    /** Answers with the cropped picture, or after "取消" with the one that it got. */
    'pages/cropper/index': Page<Record<string, never>, File, { picture: File }>
  }
}

const HAND_OVER_DELAY = 500

/**
 * Takes the pictures of a `KwCamera` through the cropper, one after another, and then all of them to `getPicfFn`.
 * After Back nothing arrives.
 */
export function useCrop(getPicfFn: (...pictures: File[]) => unknown) {
  const onCropEnd = debounce(getPicfFn, HAND_OVER_DELAY)
  /** The page shows between two croppers, too. */
  let isCropping = false

  async function onCropStart(pictures: readonly File[]): Promise<void> {
    const cropped: File[] = []
    isCropping = true
    for (const picture of pictures) {
      const result = await openForResult('pages/cropper/index', undefined, { picture })
      if (!result) break
      cropped.push(result)
    }
    isCropping = false
    if (cropped.length === pictures.length) onCropEnd(...cropped)
  }

  onScopeDispose(onCropEnd.cancel)

  return { onCropStart, isCropping: () => isCropping }
}
