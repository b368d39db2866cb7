import { nextTick, onScopeDispose } from 'vue'
import type { Field, ListRow } from '@/server'
import { CONNECTION_TEXT, onShow, showToast, useOwnPage } from '@/shell'
import type { FormOptions } from './formTypes'
import type { Job, PendingWork } from './pendingWork'
import { createMirror, type MirroredPage } from './script/mirror'
import { createScriptRunner, type ScriptRunner, type ScriptStep, type UserEvent } from './script/runner'

export const RUN_DELAY = 500

/** Where a script runs, if not on a form of its own. */
export type ScriptPlace = Pick<MirroredPage, 'rootId' | 'aggregate' | 'toast'>

const OWN_PAGE: ScriptPlace = {
  rootId: 'indexForm',
  toast: {
    // A timer may go on for ever. If its toasts had a mask, they would lock the form.
    show(text, during) {
      if (text) showToast(text, { duration: 2000, mask: during !== 'tick' })
    },
  },
}

interface Host {
  cells: MirroredPage['cells']
  work: PendingWork
  mode: FormOptions['script']
  place?: ScriptPlace
  removeCard: (list: Field<'List'>, row: ListRow) => void
  typedKey: MirroredPage['typedKey']
}

/** When a form's script runs, and what has to be done before. Without a script, no interpreter is fetched. */
export function useFormScript({ cells, work, mode = 'runs', place = OWN_PAGE, removeCard, typedKey }: Host) {
  const { isOpen } = useOwnPage()
  const mirror = createMirror({ ...place, cells, removeCard, typedKey })
  let text = ''
  let runner: ScriptRunner | undefined

  const runSoon = () => runner && work.later(runSoon, RUN_DELAY, runner.run)
  const runAfterChange = () => mode === 'runs' && runner?.run()
  const isOwed = () => runner?.isOwed() ?? false

  /** Takes the script of the fields that have just been set, runs it for the first time, and goes on with `steps`. */
  function take(script = '', steps: readonly ScriptStep[] = []): void {
    if (script !== text) {
      runner?.end()
      text = script
      runner = script && mode !== 'handsOn' ? createScriptRunner(script, mirror, work) : undefined
    }
    // The first run stands for all that were due. What was typed meanwhile stands against it.
    const events = steps.filter((step) => step !== 'run')
    if (place === OWN_PAGE || events.length > 0) runner?.run()
    else runSoon()
    runner?.takeOver(events)
  }

  /** Does a `job` at once. The script and each save wait for it. If it has failed, each save first does it again. */
  function waitFor(job: Job): void {
    const ending = work.owe(job)
    runner?.after(ending)
  }

  /** Does again what has failed before, for example on a lost line. */
  function catchUp(): void {
    const failed = work.takeFailed()
    failed.forEach(waitFor)
    // The script may have run without what they bring.
    if (isOwed() || (failed.length > 0 && mode === 'runs')) runner?.runLate()
  }

  /** Ends the script of a closed page. If a run is still owed, the next save of the parent form needs the runner. */
  function endIfLeft(): void {
    if (isOpen() || isOwed()) return
    runner?.end()
    runner = undefined
  }

  /** Ends all work, as a save needs it. Gives false if some of it has failed. */
  async function finishWork(): Promise<boolean> {
    catchUp()
    const isWell = await work.finish()
    endIfLeft()
    if (isOwed()) showToast(CONNECTION_TEXT.lost)
    await nextTick()
    return isWell && !isOwed()
  }

  onShow((reason) => reason !== 'first' && reason !== 'dialog' && place.rootId !== 'isKwList' && runSoon())
  onScopeDispose(() => void work.finish().finally(endIfLeft))

  return {
    take,
    getText: () => text,
    hear: (...event: UserEvent) => runner?.hear(...event),
    runAfterChange,
    waitFor,
    catchUp,
    finishWork,
    getSteps: () => runner?.getSteps() ?? [],
  }
}

export type FormScript = ReturnType<typeof useFormScript>
