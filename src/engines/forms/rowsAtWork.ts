// The rows of a table are edited on a page of their own, where the form's script runs for itself. That page may close before the
// script is done, also by a reload. The form then sees to it that the rows are computed before a save.
import { computed, ref } from 'vue'
import type { Field } from '@/server'
import { Cell, withRowCells } from './model/cell'
import { sumRows } from './model/tables'
import { createPendingWork } from './pendingWork'
import { createMirror, withoutEffects, type MirroredPage } from './script/mirror'
import { createScriptRunner, type ScriptBacklog, type UserEvent } from './script/runner'
import type { FormScript } from './useFormScript'

/** In a draft: a table by its `id`, and what the script has still to do there. */
export interface KeptRows {
  id: string
  isRunDue: boolean
  /** Cells get other keys after a reload, so these go by their number, counting those of rows. */
  unheard: [type: string, cell: number][]
}

/** What a row's script reads of the parent form. */
export const aggregateOf = (cells: readonly Cell[]) => JSON.stringify(cells.map(({ field }) => field))

interface Host extends Pick<MirroredPage, 'cells' | 'removeCard'> {
  script: FormScript
}

export function createRowsAtWork({ cells, removeCard, script }: Host) {
  /** For the id of each table whose rows were edited: gives what the script has still to do there, or nothing. */
  const tables = new Map<string, FormScript['getBacklog']>()

  /**
   * Goes on where the page of rows has ended. If the script only has to hear of some events, the run that sets its listeners
   * changes nothing: amounts that were agreed by hand stay. Gives false if the interpreter could not be fetched.
   */
  async function compute(list: Field<'List'>, { isRunDue, unheard }: ScriptBacklog): Promise<boolean> {
    const page = { rootId: 'isKwList', aggregate: aggregateOf(cells.value), removeCard } as const
    const rows = createMirror({ ...page, cells: computed(() => [new Cell(list)]) })
    // If others have changed the table meanwhile, its cells are new ones.
    const isThere = ([, cellKey]: UserEvent) => rows.value.has(cellKey)
    const isSetUp = ref(isRunDue || !unheard.every(isThere))
    const seen = computed(() => (isSetUp.value ? rows.value : withoutEffects(rows.value)))
    const work = createPendingWork()
    const runner = createScriptRunner(script.getText(), seen, work)
    runner.run()
    await work.finish()
    isSetUp.value = true
    for (const event of unheard) runner.hear(...event)
    await work.finish()
    const isDone = !runner.isOwed()
    runner.end()
    sumRows(list.listData)
    return isDone
  }

  /** For a draft. */
  function keep(): KeptRows[] {
    const keys = withRowCells(cells.value).map(({ key }) => key)
    return [...tables].flatMap(([id, getBacklog]) => {
      const backlog = getBacklog()
      if (!backlog) return []
      return { id, ...backlog, unheard: backlog.unheard.map(([type, key]) => [type, keys.indexOf(key)]) }
    })
  }

  /** For a form that has just got its fields, with what their draft has kept. */
  function restore(kept: readonly KeptRows[] = []): void {
    const keys = withRowCells(cells.value).map(({ key }) => key)
    tables.clear()
    for (const { id, isRunDue, unheard } of kept) {
      const events = unheard.map(([type, cell]): UserEvent => [type, keys[cell] ?? ''])
      tables.set(id, () => ({ isRunDue, unheard: events }))
    }
  }

  /** Computes the rows of pages that a reload has closed before their script was done. */
  function resume(): void {
    for (const { field: list } of cells.value) {
      const backlog = tables.get(list.id)?.()
      if (list.element !== 'List' || !backlog || !script.getText()) continue
      let isDone = false
      tables.set(list.id, () => (isDone ? undefined : backlog))
      script.waitFor(async () => (isDone = await compute(list, backlog)))
      script.runAfterChange()
    }
  }

  return {
    /** For the page of a table's rows. `getBacklog` is that of its script. */
    note: (id: string, getBacklog: FormScript['getBacklog']) => void tables.set(id, getBacklog),
    keep,
    restore,
    resume,
  }
}

export type RowsAtWork = ReturnType<typeof createRowsAtWork>
