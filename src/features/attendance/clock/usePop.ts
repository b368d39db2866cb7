// The pop-up in which the user confirms a punch, with a photo and a remark. It outlives a reload: a phone may end the app behind
// its camera.
import { computed, onMounted, ref, shallowRef, watch, type Ref } from 'vue'
import { DAY, SECOND } from '@/lib'
import { onSuspend, useOwnPage } from '@/shell'
import { isSameTurn } from '../rules/punches'
import { addAddress, type BegunPunch } from './sendPunch'
import { usePhotoRemark } from './usePhotoRemark'

export function usePop(now: Readonly<Ref<number>>) {
  const { takeKept } = useOwnPage()
  const note = usePhotoRemark()
  /** The last punch that had to be confirmed. It stays when the pop-up closes, because the photo and the remark belong to it. */
  const pop = shallowRef(takeKept('pop') as (BegunPunch & { popTitle: string }) | undefined)
  const popShow = ref(false)

  const wasShown = takeKept('popShow') === true
  onMounted(() => (popShow.value = wasShown && !isOver.value))
  onSuspend(() => {
    const isNeeded = popShow.value || Object.values(note.draft).some(Boolean)
    return isNeeded ? { pop: pop.value, popShow: popShow.value } : undefined
  })

  /** Half a day after its tap, a punch can no longer be sent: another one is due. */
  const isOver = computed(() => now.value > (pop.value?.postObj.clock_time ?? 0) * SECOND + DAY / 2)
  watch(isOver, (over) => over && (popShow.value = false))

  function openPop(begun: BegunPunch, popTitle: string): void {
    // The photo and the remark of a punch that was never sent must not go out with another punch.
    if (pop.value && !isSameTurn(pop.value.postObj, begun.postObj)) note.clear()
    pop.value = { ...begun, popTitle }
    popShow.value = true
    void addAddress(begun.postObj)
  }

  return { note, pop, popShow, openPop }
}
