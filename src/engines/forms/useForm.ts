import { computed, inject, markRaw, ref, shallowRef, watch, type InjectionKey } from 'vue'
import { textOf } from '@/lib'
import { askBeforeLoss, useAdding } from '@/saving'
import type { FormDefinition, FormField, ListRow, RecordValues, RecordView } from '@/server'
import { finishTyping, onUnload, useOwnPage } from '@/shell'
import { isSure } from '@/store'
import { cellBySign } from './fields/lookUp'
import type { FormOptions, Host } from './formTypes'
import { Cell, keyOf } from './model/cell'
import { ownFileIds } from './model/files'
import { computeAnew } from './model/formulas'
import { savedFields, newFields } from './model/makeFields'
import { FIELD_SIGN } from './model/knownFields'
import { createPendingWork, type PendingWork } from './pendingWork'
import { showOwnFault } from './saveSteps'
import { useConditions } from './useConditions'
import { useFieldVersions } from './useFieldVersions'
import { useFirstValues } from './useFirstValues'
import { useFormScript, type FormScript, type ScriptPlace } from './useFormScript'
import { useHeldUploads } from './useHeldUploads'

export interface LoadedRecord {
  config: FormDefinition
  data: RecordView['data']
}

/** What a row editor needs of the form that has opened it. */
export interface ParentForm {
  options: FormOptions
  cells: { readonly value: Cell[] }
  keysToDraw: { readonly value: readonly string[] }
  getApplicationId(): string | undefined
  /** The files that a save may delete once the form no longer holds them. */
  ownFiles: Set<string>
  script: Pick<FormScript, 'getText'>
  work: Pick<PendingWork, 'startWithRetry'>
}

/**
 * Makes one form: what it holds, and how that begins and changes. `KwForm` draws it, and `saveForm` saves it. Only
 * `useEditorForm` gives a `parent`, whose rows the form edits, and the `place` of its script.
 */
export function useForm(options: FormOptions = {}, parent?: ParentForm, place?: ScriptPlace) {
  const { valueKey = 'field_sign' } = options
  const fields = ref<FormField[]>([])
  const cells = computed(() => fields.value.map((field) => new Cell(field)))

  const host = shallowRef<Host>()
  /** The key of the cell whose input has the focus. */
  const typedKey = ref<string>()
  /** The keys of the cells and rows that have to be drawn, however far from the screen they are. */
  const keysToDraw = shallowRef<readonly string[]>([])

  const ownFiles = parent?.ownFiles ?? new Set<string>()
  const work = createPendingWork()
  const uploads = useHeldUploads(fields)
  const script = useFormScript({ cells, work, place, typedKey }, options)
  const { conditions, storedValues, followFields, includeProject } = useConditions(fields, options)
  const versions = useFieldVersions(fields)
  const firstValues = useFirstValues({ fields, hasEntries: versions.isEdited, work }, options)
  const { add } = useAdding()
  const { isOpen } = useOwnPage()

  /** Replaces all fields. `stored` are the values of a saved record. */
  function setFields(
    next: FormField[],
    { table_js, condition_field }: Partial<FormDefinition>,
    stored?: RecordValues,
  ): void {
    work.drop()
    uploads.drop()
    if (!parent) ownFiles.clear()
    if (stored) for (const id of ownFileIds(next)) ownFiles.add(id)
    fields.value = next
    followFields(condition_field, stored)
    script.setScript(table_js)
  }

  /** Once after a reload, shows the fields with the user's entries from before. Gives true if there are any. */
  function restoreEntries(): boolean {
    const own = versions.takeKeptOwn()
    if (!own) {
      versions.noteSaved()
      return false
    }
    fields.value = own
    // The flow follows a project that the user has picked.
    if (cellBySign({ cells }, FIELD_SIGN.projectNumber)?.field.isTouched) includeProject()
    return true
  }

  /**
   * Shows a new record, or a table's row as a card, with the values that are `given` for it. Gives true if the user's entries
   * from before a reload have come back. Unless the form `isInSight`, the page calls `askSources` once it is, so that the
   * server's values, such as a budget, are fresh.
   */
  function start(definition: FormDefinition, given: ListRow = {}, { isInSight = true } = {}): boolean {
    setFields(newFields(definition.table_field, given, valueKey), definition)
    const isRestored = restoreEntries()
    const isGiven = (field: FormField) =>
      given[field[valueKey]] != null || (isRestored && textOf(field.value) !== '')
    firstValues.prepareRequests(isGiven)
    if (isInSight) firstValues.sendRequests()
    return isRestored
  }

  const fieldsOf = ({ config, data }: LoadedRecord) => savedFields(config.table_field, data, valueKey)

  /** Shows a saved record, with the user's entries from before a reload. A read-only form has no such entries or script. */
  function load(record: LoadedRecord, isReadOnly = false): void {
    const { config, data } = record
    const next = fieldsOf(record)
    if (isReadOnly) for (const field of next) field.status = 0
    setFields(next, isReadOnly ? { ...config, table_js: '' } : config, data.main)
    // Entries that may no longer change the record are dropped, for example since others have passed it.
    if (isReadOnly) versions.noteSaved()
    // Others may have changed the record since the user began to.
    else if (restoreEntries()) mergePresent(record)
  }

  /**
   * Merges into the form what others have saved since the record was loaded. Where they and the user have changed the same
   * value, the user's own stands. Gives true if others have changed anything.
   */
  function mergePresent(record: LoadedRecord): boolean {
    const [own, present] = [fields.value, fieldsOf(record)]
    const merged = versions.mergePresent(present)
    storedValues.value = record.data.main
    for (const id of ownFileIds(present)) ownFiles.add(id)
    // A field that others have changed has another key now.
    if (merged.map(keyOf).join() === own.map(keyOf).join()) return false
    fields.value = computeAnew(merged, [own, present], options.formulas ?? {}, valueKey)
    script.runAfterChange()
    return true
  }

  if (options.afterChange) watch([fields, typedKey], options.afterChange, { deep: true })

  if (!options.storesAtOnce) askBeforeLoss(versions.isEdited)

  onUnload(() => {
    if (!options.storesAtOnce) return work.drop()
    // What was typed last has to be stored, too, and the script must still run for it.
    finishTyping()
    script.catchUp()
  })

  /** For the form's own fields, its row editors and `saveForm`, but not for pages. */
  const inside = markRaw({
    fields,
    cells,
    options,
    parent,
    isOpen,
    host,
    keysToDraw,
    typedKey,
    work,
    uploads,
    script,
    versions,
    ownFiles,
    fieldsOf,
    setFields,
    mergePresent,
    add,
    includeProject,
    getApplicationId: () => options.ca_id ?? storedValues.value.ca_id ?? parent?.getApplicationId(),
  })

  return markRaw({
    inside,
    fields,
    cells,
    typedKey,
    conditions,
    start,
    askSources: firstValues.sendRequests,
    load,
    /** For a page that asks a question before the save: the user should see a fault first. */
    showOwnFault: () => showOwnFault(inside),
    /** For a step that drops the user's changes. Asks them first, and gives true if they agree or have changed nothing. */
    mayBeLost: async () => !versions.isEdited() || isSure('表单中的修改将不会被保留，是否继续？'),
    restartChanges: versions.restartChanges,
    isOpen,
  })
}

/** What a page may use of its form. */
export type Form = ReturnType<typeof useForm>
export type FormInside = Form['inside']

export const FORM: InjectionKey<FormInside> = Symbol('form')

/** Gives a field's widget the form that it stands in. */
export function useOwnForm(): FormInside {
  const form = inject(FORM, undefined)
  if (!form) throw new Error('A field needs a FormHost around it')
  return form
}
