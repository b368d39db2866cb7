import { computed, onScopeDispose, ref } from 'vue'
import type { Field, ListRow } from '@/server'
import { onShow, showToast, useOwnPage } from '@/shell'
import type { FormOptions } from './formTypes'
import { Cell } from './model/cell'
import { sumRows } from './model/tables'
import { createPendingWork, type PendingWork } from './pendingWork'
import { createMirror, withoutEffects, type MirroredPage } from './script/mirror'
import { createScriptRunner, type ScriptRunner, type UserEvent } from './script/runner'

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

/** What a row's script reads of the parent form. */
export const aggregateOf = (cells: readonly Cell[]) => JSON.stringify(cells.map(({ field }) => field))

interface Host {
  cells: MirroredPage['cells']
  work: PendingWork
  mode: FormOptions['script']
  place?: ScriptPlace
  removeCard: (list: Field<'List'>, row: ListRow) => void
}

/** A form's script, and the moments at which it runs. Without a script, no interpreter is fetched. */
export function useFormScript({ cells, work, mode = 'runs', place = OWN_PAGE, removeCard }: Host) {
  const { isOpen } = useOwnPage()
  let fromJs = ''
  let runner: ScriptRunner | undefined

  const mirror = createMirror({ ...place, cells, removeCard })
  const runSoon = () => runner && work.later(runSoon, RUN_DELAY, runner.run)

  /** Takes the script of the fields that have just been set, and runs it for the first time. */
  function take(script = ''): void {
    if (script !== fromJs) {
      runner?.end()
      fromJs = script
      runner = script && mode !== 'handsOn' ? createScriptRunner(script, mirror, work) : undefined
    }
    if (place === OWN_PAGE) runner?.run()
    else runSoon()
  }

  /** Ends the script of a closed page. If a run is still owed, the next save of the parent form needs the runner. */
  function endIfLeft(): void {
    if (!isOpen() && !runner?.isOwed()) runner?.end()
  }

  /**
   * Runs the script for a table's rows, as their page does. If it only has to hear of some events, the run changes nothing:
   * amounts that were agreed by hand stay. Gives false if the interpreter could not be fetched.
   */
  async function computeRows(list: Field<'List'>, unheard: readonly UserEvent[]): Promise<boolean> {
    if (!fromJs) return true
    const rows = createMirror({
      rootId: 'isKwList',
      cells: computed(() => [new Cell(list)]),
      aggregate: aggregateOf(cells.value),
      removeCard,
    })
    // If others have changed the table meanwhile, its cells are new ones.
    const isThere = ([, cellKey]: UserEvent) => rows.value.has(cellKey)
    const isSetUp = ref(unheard.length === 0 || !unheard.every(isThere))
    const seen = computed(() => (isSetUp.value ? rows.value : withoutEffects(rows.value)))
    const rowsWork = createPendingWork()
    const rowsRunner = createScriptRunner(fromJs, seen, rowsWork)
    rowsRunner.run()
    await rowsWork.finish()
    isSetUp.value = true
    for (const event of unheard) rowsRunner.hear(...event)
    await rowsWork.finish()
    const isDone = !rowsRunner.isOwed()
    rowsRunner.end()
    sumRows(list.listData)
    return isDone
  }

  onShow((reason) => reason !== 'first' && reason !== 'dialog' && place.rootId !== 'isKwList' && runSoon())
  onScopeDispose(() => void work.finish().finally(endIfLeft))

  return {
    take,
    endIfLeft,
    computeRows,
    getText: () => fromJs,
    runAfterChange: () => mode === 'runs' && runner?.run(),
    hear: (type: string, cellKey: string) => runner?.hear(type, cellKey),
    after: (other: Promise<unknown>) => runner?.after(other),
    isOwed: () => runner?.isOwed() ?? false,
    getUnheard: () => runner?.getUnheard() ?? [],
    runLateAfterChange: () => mode === 'runs' && runner?.runLate(),
    runIfOwed: () => runner?.isOwed() && runner.runLate(),
  }
}
