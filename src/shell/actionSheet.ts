import { shallowRef, watch } from 'vue'
import { stack } from './stack'

interface SheetOptions {
  title?: string
  /** The item that deletes something. It is shown in red. */
  danger?: string
}

export const actionSheet = shallowRef<
  SheetOptions & { itemList: readonly string[]; answer: (index?: number) => void }
>()

/** Lets the user choose an item. Gives its index, or nothing after "取消", Back or a move to another page. */
export function showActionSheet(
  itemList: readonly string[],
  options: SheetOptions = {},
): Promise<number | undefined> {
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
    actionSheet.value = { ...options, itemList, answer }
  })
}
