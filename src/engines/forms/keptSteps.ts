// What a form's script has still to do, as a draft keeps it.
import { withRowCells, type Cell } from './model/cell'
import type { ScriptStep } from './script/runner'

/** Cells get other keys after a reload, so they go by their number, counting those of rows. */
export type KeptStep = 'run' | [type: string, cell: number]

const keysOf = (cells: readonly Cell[]) => withRowCells(cells).map(({ key }) => key)

export function keepSteps(steps: readonly ScriptStep[], cells: readonly Cell[]): KeptStep[] {
  const keys = keysOf(cells)
  return steps.map((step) => (step === 'run' ? step : [step[0], keys.indexOf(step[1])]))
}

export function restoreSteps(kept: readonly KeptStep[], cells: readonly Cell[]): ScriptStep[] {
  const keys = keysOf(cells)
  return kept.map((step) => (step === 'run' ? step : [step[0], keys[step[1]] ?? '']))
}
