// All that is known of the saves that are running. If a save failed, everything typed would be gone with its page. So the
// first Back during a save does not close the page.
import { shallowReactive, watch } from 'vue'
import { PATIENCE } from './http'
import type { OpenPage } from './openPage'
import { noteOutdated, pagesInSight } from './screen'
import { stack } from './stack'
import { hideToast, showToast } from './toast'

interface Save {
  page: OpenPage
  /**
   * - asking: the server is asked something before the save, or what has become of it.
   * - sending: the request arrives even if the user leaves the page now.
   * - late: the answer to the request has not come for too long.
   */
  stage: 'asking' | 'sending' | 'late'
}

const saves = shallowReactive(new Set<Save>())
/** Where the user has pressed Back during a save, and has read that the next Back leaves. */
const warnedPages = new Set<OpenPage>()

export const countSaves = () => saves.size
/** True from the tap that starts a save. Give a stage to ask for that alone. */
export const isSaving = (page: OpenPage, stage?: Save['stage']) =>
  [...saves].some((save) => save.page === page && (!stage || save.stage === stage))
/** The second Back during a save needs no question: the first has warned the user, and no entry will be lost. */
export const mayLeaveUnasked = (page: OpenPage) => warnedPages.has(page) && isSaving(page, 'sending')

/** The answer to what the page has sent is lost, and so may be the user's entries. */
export function noteLostAnswer(page: OpenPage): void {
  for (const save of saves) if (save.page === page && save.stage === 'sending') save.stage = 'asking'
}

function holdFirstBack(page: OpenPage): boolean {
  if (warnedPages.has(page) || isSaving(page, 'late')) {
    hideToast()
    return false
  }
  warnedPages.add(page)
  showToast('正在处理，再次返回将离开本页')
  return true
}

/**
 * Runs a save, or a part of one, such as a question to the server before it. Until `run` has ended, the first Back does not
 * close the page in sight. Set `isSending` for the request itself: if it takes long, the user may leave at once.
 */
export async function keepPageOpen<Result>(
  run: () => Promise<Result>,
  { isSending = false } = {},
): Promise<Result> {
  const [page] = pagesInSight(stack.value)
  if (!page) return run()
  const save = shallowReactive<Save>({ page, stage: isSending ? 'sending' : 'asking' })
  const timer = isSending ? setTimeout(() => (save.stage = 'late'), PATIENCE) : undefined
  const holdBack = () => holdFirstBack(page)
  saves.add(save)
  page.hooks.backPress.add(holdBack)
  try {
    return await run()
  } finally {
    clearTimeout(timer)
    saves.delete(save)
    page.hooks.backPress.delete(holdBack)
    // The next part of the same save starts at once, and the user has read that the next Back leaves.
    setTimeout(() => isSaving(page) || warnedPages.delete(page))
  }
}

const leftPages = () => [...saves].map(({ page }) => page).filter((page) => !stack.value.includes(page))
// The user has left a page during its save, or such a save has ended. So the other pages may show old data.
watch(() => new Set(leftPages()).size, noteOutdated)
