export type DropDownValue = string | number | null | undefined

/** One filter of the bar. */
export interface DropDownPane {
  /** Shown while no option has the value. */
  title: string
  /** Its key in the page's filter record. */
  field: string
  /** The names of an option's value and label; "value" and "text" by default. */
  fieldOption?: { value: string; text: string }
  options: readonly object[]
}

export function optionsOf({ options, fieldOption = { value: 'value', text: 'text' } }: DropDownPane) {
  return (options as Record<string, DropDownValue>[]).map((option) => ({
    value: option[fieldOption.value],
    text: String(option[fieldOption.text] ?? ''),
  }))
}
