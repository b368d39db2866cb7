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

/** Takes the picture of a `KwCamera` through the cropper to `getPicfFn`. After Back nothing arrives. */
export function useCrop(getPicfFn: (picture: File) => unknown) {
  const onCropEnd = debounce(getPicfFn, HAND_OVER_DELAY)

  async function onCropStart([picture]: readonly File[]): Promise<void> {
    const cropped = picture && (await openForResult('pages/cropper/index', undefined, { picture }))
    if (cropped) onCropEnd(cropped)
  }

  onScopeDispose(onCropEnd.cancel)

  return { onCropStart }
}
