import { shallowRef, watch } from 'vue'
import { stack } from './stack'

export const actionSheet = shallowRef<{ itemList: readonly string[]; answer: (index?: number) => void }>()

/** Lets the user choose an item. Gives its index, or nothing after "取消", Back or a move to another page. */
export function showActionSheet(itemList: readonly string[]): Promise<number | undefined> {
  actionSheet.value?.answer()
  return new Promise((resolve) => {
    const backHooks = stack.value.at(-1)?.hooks.backPress
    const stopWatching = watch(stack, cancel)
    function answer(index?: number) {
      stopWatching()
      backHooks?.delete(cancel)
      actionSheet.value = undefined
      resolve(index)
    }
    function cancel() {
      answer()
      return true
    }
    backHooks?.add(cancel)
    actionSheet.value = { itemList, answer }
  })
}
