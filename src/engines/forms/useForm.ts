import { computed, inject, markRaw, ref, shallowRef, watch } from 'vue'
import type { InjectionKey } from 'vue'
import { textOf } from '@/lib'
import { askBeforeLoss, useAdding } from '@/saving'
import type { Field, FormDefinition, FormField, ListRow, RecordView } from '@/server'
import { finishTyping, onShow, onUnload, useOwnPage } from '@/shell'
import { isSure } from '@/store'
import type { FlowConditions, FormOptions, FormTools } from './formTypes'
import { Cell, keyOf } from './model/cell'
import { ownFileIds } from './model/files'
import { fillFields, renewTimes, startFields } from './model/fillFields'
import { createPendingWork, type Job, type PendingWork } from './pendingWork'
import { showOwnFault } from './saveSteps'
import { systemSources } from './systemSources'
import { useConditions } from './useConditions'
import { RUN_DELAY, useFormScript, type FormScript, type ScriptPlace } from './useFormScript'
import { useHeldUploads } from './useHeldUploads'
import { useVersions } from './useVersions'

export interface LoadedRecord {
  config: FormDefinition
  data: RecordView['data']
}

/** What a row editor needs of the form that has opened it. */
export interface ParentForm {
  options: FormOptions
  cells: { readonly value: Cell[] }
  getApplicationId(): string | undefined
  /** The files that a save may delete once the form no longer holds them. */
  ownFiles: Set<string>
  script: Pick<FormScript, 'getText'>
  work: Pick<PendingWork, 'startWithRetry'>
}

/**
 * Makes one form: what it holds, and how that begins and changes. `KwForm` draws it, and `saveForm` saves it. Only
 * `useEditorForm` gives an `editor`, for a form that edits rows of its `parent`.
 */
export function useForm(options: FormOptions = {}, editor?: { parent: ParentForm; place: ScriptPlace }) {
  const fields = ref<FormField[]>([])
  const cells = computed(() => fields.value.map((field) => new Cell(field)))
  const tools = shallowRef<FormTools>()
  /** The key of the cell whose input has the focus. */
  const typedKey = ref<string>()
  /** The keys of the cells and rows that have to be drawn, however far from the screen they are. */
  const keysToDraw = shallowRef<readonly string[]>([])
  const ownFiles = editor?.parent.ownFiles ?? new Set<string>()
  const work = createPendingWork()
  const uploads = useHeldUploads(fields)
  const { add } = useAdding()
  const script = useFormScript({
    cells,
    work,
    mode: options.script,
    place: editor?.place,
    removeCard,
    typedKey,
  })
  const flow = useConditions(fields, options)
  const versions = useVersions(fields)
  const { valueKey = 'field_sign' } = options
  const fieldsOf = ({ config, data }: LoadedRecord) => fillFields(config.table_field, data, valueKey)
  let ca_id = options.ca_id ?? editor?.parent.getApplicationId()
  /** When the default times of a new record were last set. */
  let timesSetAt: number | undefined
  /** The requests for a new record's first values, such as the user's name, as far as they have not been sent. */
  let sources: Job[] = []

  /**
   * Replaces all fields by `next`, or by `restored`: the same fields with the user's entries from before a reload. `stored` are
   * the values of a saved record.
   */
  function setFields(
    next: FormField[],
    { table_js, condition_field }: Partial<FormDefinition>,
    { restored, stored }: { restored?: FormField[]; stored?: FlowConditions } = {},
  ): void {
    work.drop()
    uploads.drop()
    if (!editor) ownFiles.clear()
    if (stored) for (const id of ownFileIds(next)) ownFiles.add(id)
    // The flow has to see `next` first, so that it takes the restored entries for changes.
    fields.value = next
    flow.begin(condition_field, stored, restored)
    if (restored) fields.value = restored
    script.take(table_js)
  }

  function askSources(): void {
    for (const ask of sources.splice(0)) work.startWithRetry(ask)
  }

  /**
   * Shows a new record, or a table's row as a card, with the values that are `given` for it. Gives true if the user's entries
   * from before a reload have come back. A page that does not show the form yet calls `askSources` as soon as it does.
   * Otherwise a budget, for example, would be the one from before the last approval.
   */
  function start(definition: FormDefinition, given?: ListRow, { isInSight = true } = {}): boolean {
    timesSetAt = Date.now()
    const next = startFields(definition.table_field, given, valueKey)
    const restored = versions.begin(next)
    setFields(next, definition, { restored })
    const isGiven = (field: FormField) =>
      given?.[field[valueKey]] != null || (restored !== undefined && textOf(field.value) !== '')
    sources = systemSources(fields.value, isGiven, (field, id, value) => {
      if (fields.value.includes(field)) return options.sourceDataChange?.({ id, value })
    })
    if (isInSight) askSources()
    return restored !== undefined
  }

  /** Shows a saved record, with the user's entries from before a reload. A read-only form has no such entries or script. */
  function load(record: LoadedRecord, isReadOnly = false): void {
    const { config, data } = record
    const next = fieldsOf(record)
    const restored = versions.begin(next)
    ca_id = options.ca_id ?? data.main.ca_id
    // The user's entries go if they may no longer change the record, for example since others have passed it.
    if (isReadOnly) {
      for (const field of next) field.status = 0 // Read-only.
      return setFields(next, { ...config, table_js: '' }, { stored: data.main })
    }
    setFields(next, config, { restored, stored: data.main })
    // Others may have changed the record since the user began to.
    if (restored) void mergePresent(record)
  }

  /**
   * Merges into the form what others have saved since the record was loaded. Where they and the user have changed the same
   * value, the user is asked once whose changes stand. Then this gives false: the user looks at the form and saves again.
   */
  async function mergePresent(record: LoadedRecord): Promise<boolean> {
    const present = fieldsOf(record)
    const answer = await versions.merge(present)
    if (!answer) return false
    const { merged, toCompute, wasAsked } = answer
    flow.stored.value = record.data.main
    for (const id of ownFileIds(present)) ownFiles.add(id)
    if (merged.length < fields.value.length || merged.some((field, index) => field !== fields.value[index])) {
      fields.value = merged
      for (const [key, compute] of Object.entries(options.formulas ?? {}))
        if (toCompute.some((field) => field[valueKey] === key)) compute()
      script.runAfterChange()
    }
    return !wasAsked
  }

  /** Tells the page and the script of a change, half a second later. */
  function announce(field: FormField): void {
    work.later(`change ${keyOf(field)}`, RUN_DELAY, () => {
      options.formjsFun?.(field)
      script.runAfterChange()
    })
  }

  function removeCard(list: Field<'List'>, row: ListRow): void {
    const index = list.listData.rowData.indexOf(row)
    if (index < 0) return
    list.listData.rowData.splice(index, 1)
    announce(list)
  }

  const hasEntries = () => cells.value.some(({ isTouched }) => isTouched)

  const isRowsPage = editor?.place.rootId === 'isKwList'
  const { derive } = options
  if (derive) watch([fields, typedKey], derive, { deep: true })

  // Two kinds of form lose nothing on Back: a page of rows edits its parent's table, and files for a PC are sent at once.
  if (!isRowsPage && !options.throughPC) askBeforeLoss(hasEntries)

  // A form that nobody has filled in yet may stay open overnight. Its default times then have to be those of the morning.
  onShow(() => {
    if (timesSetAt === undefined || hasEntries()) return
    renewTimes(fields.value, timesSetAt)
    timesSetAt = Date.now()
  })

  onUnload(() => {
    // The page of rows has no save. What was typed last must reach the parent form, and the script must still run for it.
    if (!isRowsPage) return work.drop()
    finishTyping()
    script.catchUp()
  })

  const { isOpen } = useOwnPage()

  /** For the form's own fields, its row editors and `saveForm`, but not for pages. */
  const inside = markRaw({
    fields,
    cells,
    options,
    parent: editor?.parent,
    isOpen,
    tools,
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
    announce,
    removeCard,
    add,
    includeProject: flow.includeProject,
    getApplicationId: () => ca_id,
  })

  return markRaw({
    inside,
    fields,
    cells,
    typedKey,
    conditions: flow.conditions,
    start,
    askSources,
    load,
    /** For a page that asks a question before the save: the user should see a fault first. */
    showOwnFault: () => showOwnFault(inside),
    /** For a step that drops the user's changes. Asks them first, and gives true if they agree or have changed nothing. */
    mayBeLost: async () => !hasEntries() || isSure('表单中的修改将不会被保留，是否继续？'),
    /** For values that were filled in from a photo: only what changes from now on goes into the edit log. */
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
