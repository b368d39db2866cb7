import { onMounted, onUnmounted, ref, type Ref } from 'vue'

/** For the last block of a `ScrollView`, whose top is to stay under the header. */
export function useSticking(block: Readonly<Ref<HTMLElement | null>>) {
  const isStuck = ref(false)
  let scroller: Element | null | undefined

  const distance = () =>
    (block.value?.getBoundingClientRect().top ?? 0) - (scroller?.getBoundingClientRect().top ?? 0)
  const checkStuck = () => (isStuck.value = distance() <= 1)

  onMounted(() => {
    scroller = block.value?.closest('.scroll-view')
    scroller?.addEventListener('scroll', checkStuck, { passive: true })
  })
  onUnmounted(() => {
    scroller?.removeEventListener('scroll', checkStuck)
  })

  return {
    isStuck,
    bringToTop: () => {
      scroller?.scrollBy(0, distance())
      // A phone that was turned may have brought it there without scrolling.
      checkStuck()
    },
    backToTop: () => scroller?.scrollTo({ top: 0, behavior: 'smooth' }),
  }
}
