// Values that follow from others, such as a total. A merge may take a total from one version, and its rows from another.
import { isSameData } from '@/lib'
import type { FormField } from '@/server'
import type { ValueKey } from './makeFields'
import { isSameField } from './mergeFields'

type Fields = readonly FormField[]

/** Computes one value from the others. Gives nothing while there is nothing to compute. */
export type Formula = (fields: Fields) => unknown

/**
 * Computes anew what follows from merged values. A value stands, also one that was typed by hand, if one of the merged
 * `versions` has the same, and its formula gives the same there.
 */
export function computeAnew(
  merged: FormField[],
  versions: readonly Fields[],
  formulas: Record<string, Formula>,
  valueKey: ValueKey,
): FormField[] {
  let fields = merged
  for (const [key, formula] of Object.entries(formulas)) {
    const find = (version: Fields) => version.find((field) => field[valueKey] === key)
    const [held, value] = [find(fields), formula(fields)]
    const stands = versions.some((version) => {
      const known = find(version)
      return held && known && isSameField(known, held) && isSameData(formula(version), value)
    })
    if (value === undefined || stands) continue
    fields = fields.map((field) => (field === held ? ({ ...field, value } as FormField) : field))
  }
  return fields
}
