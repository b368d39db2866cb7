import { onScopeDispose } from 'vue'
import { debounce } from '@/lib'
import { openForResult, type Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    /** Answers with the cropped picture, or after "取消" with the original one. If it `isLossy`, Back asks first. */
    'pages/cropper/index': Page<Record<string, never>, File, { picture: File; isLossy: boolean }>
  }
}

const HAND_OVER_DELAY = 500

/**
 * Opens the cropper for each picture of a `KwCamera`, one after another, and then hands all of them to `getPicfFn`. If the
 * user leaves a cropper by Back, `getPicfFn` is not called.
 */
export function useCrop(getPicfFn: (...pictures: File[]) => unknown) {
  const onCropEnd = debounce(getPicfFn, HAND_OVER_DELAY)
  /** Stays true between two croppers, though the page shows for a moment. */
  let isCropping = false

  async function onCropStart(pictures: readonly File[]): Promise<void> {
    const cropped: File[] = []
    isCropping = true
    for (const picture of pictures) {
      const isLossy = cropped.length > 0
      const result = await openForResult('pages/cropper/index', undefined, { picture, isLossy })
      if (!result) break
      cropped.push(result)
    }
    isCropping = false
    if (cropped.length === pictures.length) onCropEnd(...cropped)
  }

  onScopeDispose(onCropEnd.cancel)

  return { onCropStart, isCropping: () => isCropping }
}
