// The rows of a table are edited on a page of their own, where the form's script runs for itself. That page may close before the
// script is done, also by a reload. The form then sees to it that the rows are computed before a save.
import { computed, ref } from 'vue'
import type { Field } from '@/server'
import { keepSteps, restoreSteps, type KeptStep } from './keptSteps'
import { Cell } from './model/cell'
import { sumRows } from './model/tables'
import { createPendingWork } from './pendingWork'
import { createMirror, withoutEffects, type MirroredPage } from './script/mirror'
import { createScriptRunner, type ScriptStep } from './script/runner'
import type { FormScript } from './useFormScript'

/** In a draft: a table by its `id`, and what the script has still to do there. */
export interface KeptRows {
  id: string
  steps?: KeptStep[]
  /** Drafts from before an update have these two in place of `steps`, or only `unheard`, where an empty list stands for a run. */
  isRunDue?: boolean
  unheard?: KeptStep[]
}

/** What a row's script reads of the parent form. */
export const aggregateOf = (cells: readonly Cell[]) => JSON.stringify(cells.map(({ field }) => field))

interface Host extends Pick<MirroredPage, 'cells' | 'removeCard'> {
  script: Pick<FormScript, 'getText' | 'waitFor' | 'runAfterChange'>
}

export function createRowsAtWork({ cells, removeCard, script }: Host) {
  /** For the id of each table whose rows were edited: gives what the script has still to do there. */
  const tables = new Map<string, () => ScriptStep[]>()

  /**
   * Goes on where the page of rows has ended. If the script has run there before, the run that sets its listeners anew changes
   * nothing: amounts that were agreed by hand stay. Gives false if the interpreter could not be fetched.
   */
  async function compute(list: Field<'List'>, kept: ScriptStep[]): Promise<boolean> {
    const page = { rootId: 'isKwList', aggregate: aggregateOf(cells.value), removeCard } as const
    const rows = createMirror({ ...page, cells: computed(() => [new Cell(list)]) })
    const steps = kept.filter((step) => step === 'run' || rows.value.has(step[1]))
    // If others have changed the table meanwhile, its cells are new ones, and only a run makes good what was typed there.
    if (steps.length < kept.length) steps.unshift('run')
    const hasEffects = ref(steps[0] === 'run')
    const seen = computed(() => (hasEffects.value ? rows.value : withoutEffects(rows.value)))
    const work = createPendingWork()
    const runner = createScriptRunner(script.getText(), seen, work)
    if (!hasEffects.value) {
      runner.run()
      await work.finish()
      hasEffects.value = true
    }
    runner.takeOver(steps)
    await work.finish()
    const isDone = !runner.isOwed()
    runner.end()
    sumRows(list.listData)
    return isDone
  }

  /** For a draft. */
  const keep = (): KeptRows[] =>
    Array.from(tables, ([id, getSteps]) => ({ id, steps: keepSteps(getSteps(), cells.value) }))

  /** For a form that has just got its fields, with what their draft has kept. */
  function restore(kept: readonly KeptRows[] = []): void {
    tables.clear()
    for (const { id, unheard = [], isRunDue = unheard.length === 0, steps } of kept) {
      const restored = restoreSteps(steps ?? (isRunDue ? ['run', ...unheard] : unheard), cells.value)
      tables.set(id, () => restored)
    }
  }

  /** Computes the rows of pages that a reload has closed before their script was done. */
  function resume(): void {
    for (const { field: list } of cells.value) {
      const steps = tables.get(list.id)?.() ?? []
      if (list.element !== 'List' || steps.length === 0 || !script.getText()) continue
      let isDone = false
      tables.set(list.id, () => (isDone ? [] : steps))
      script.waitFor(async () => (isDone = await compute(list, steps)))
      script.runAfterChange()
    }
  }

  return {
    /** For the page of a table's rows. `getSteps` is that of its script. */
    note(id: string, getSteps: FormScript['getSteps']): void {
      const getEarlier = tables.get(id)
      // On a bad line, the script may still have to do what was asked for when the page was open before.
      const isLeft = getEarlier && getEarlier().length > 0
      tables.set(id, isLeft ? () => [...getEarlier(), ...getSteps()] : getSteps)
    },
    keep,
    restore,
    resume,
  }
}

export type RowsAtWork = ReturnType<typeof createRowsAtWork>
