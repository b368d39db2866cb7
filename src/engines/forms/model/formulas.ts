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
 * `versions` has both: the same value, and others from which the same would follow.
 */
export function computeAnew(
  merged: FormField[],
  versions: readonly Fields[],
  formulas: Record<string, Formula>,
  valueKey: ValueKey,
): FormField[] {
  let fields = merged
  for (const [key, formula] of Object.entries(formulas)) {
    const resultIn = (version: Fields) => version.find((field) => field[valueKey] === key)
    const held = resultIn(fields)
    const value = formula(fields)
    if (!held || value === undefined) continue
    const stands = versions.some((version) => {
      const known = resultIn(version)
      return known && isSameField(known, held) && isSameData(formula(version), value)
    })
    if (!stands) fields = fields.map((field) => (field === held ? ({ ...held, value } as FormField) : field))
  }
  return fields
}
