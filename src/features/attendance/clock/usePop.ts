// The pop-up in which the user confirms a punch, with a photo and a remark. It outlives a reload: a phone may end the app behind
// its camera.
import { onMounted, ref, shallowRef } from 'vue'
import { onSuspend, useOwnPage } from '@/shell'
import { isSameTurn } from '../rules/punches'
import { addAddress, type PendingPunch } from './sendPunch'
import { usePhotoRemark } from './usePhotoRemark'

export function usePop() {
  const { takeKept } = useOwnPage()
  const photoRemark = usePhotoRemark()
  /** The last punch that had to be confirmed. It stays when the pop-up closes, because the photo and the remark belong to it. */
  const pop = shallowRef(takeKept('pop') as (PendingPunch & { popTitle: string }) | undefined)
  const popShow = ref(false)

  const wasShown = takeKept('popShow') === true
  onMounted(() => (popShow.value = wasShown))
  onSuspend(() => {
    const isNeeded = popShow.value || Object.values(photoRemark.draft).some(Boolean)
    return isNeeded ? { pop: pop.value, popShow: popShow.value } : undefined
  })

  function openPop(pending: PendingPunch, popTitle: string): void {
    // The photo and the remark of a punch that was never sent must not go out with another punch.
    if (pop.value && !isSameTurn(pop.value.postObj, pending.postObj)) photoRemark.clear()
    pop.value = { ...pending, popTitle }
    popShow.value = true
    void addAddress(pending.postObj)
  }

  /** The punch has been stored, so its photo and its remark go, too. */
  function closePop(): void {
    popShow.value = false
    photoRemark.clear()
  }

  return { photoRemark, pop, popShow, openPop, closePop }
}
