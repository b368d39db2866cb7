import { computed, inject, markRaw, ref, shallowRef, watch } from 'vue'
import type { InjectionKey } from 'vue'
import { deepCloneByJSON, textOf } from '@/lib'
import { askBeforeLoss, useAdding } from '@/saving'
import type { Field, FormDefinition, FormField, ListRow, RecordView } from '@/server'
import { finishTyping, onShow, onUnload, useOwnPage } from '@/shell'
import { isSure } from '@/store'
import type { FlowConditions, FormOptions, FormTools } from './formTypes'
import { Cell, keyOf } from './model/cell'
import { ownFileIds } from './model/files'
import { fillFields, renewTimes, startFields } from './model/fillFields'
import { areMixed, holdsAll } from './model/mergeFields'
import { createPendingWork, type PendingWork } from './pendingWork'
import { createSaveSteps } from './saveSteps'
import { createVersions } from './versions'
import { systemSources } from './systemSources'
import { useConditions } from './useConditions'
import { useFormDraft, type FormDraft } from './useFormDraft'
import { RUN_DELAY, useFormScript, type FormScript, type ScriptPlace } from './useFormScript'
import { useHeldUploads } from './useHeldUploads'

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
  work: Pick<PendingWork, 'owe'>
}

/**
 * Makes one form: what it holds, and how that begins, changes and outlives a reload. `useFormScript` runs its script, and
 * `saveSteps` has what a save needs of it. `KwForm` draws the form, and `saveForm` saves it. Only `useEditorForm` gives an
 * `editor`, for a form that edits rows of its `parent`.
 */
export function useForm(options: FormOptions = {}, editor?: { parent: ParentForm; place: ScriptPlace }) {
  const fields = ref<FormField[]>([])
  const cells = computed(() => fields.value.map((field) => new Cell(field)))
  const tools = shallowRef<FormTools>()
  /** The key of the cell whose input has the focus. */
  const typedKey = ref<string>()
  /** The keys of the cells and rows that have to be drawn, however far away they are. */
  const sought = shallowRef<readonly string[]>([])
  const ownFiles = editor?.parent.ownFiles ?? new Set<string>()
  const work = createPendingWork()
  const uploads = useHeldUploads(fields)
  const { add, askAhead } = useAdding()
  const script = useFormScript({
    cells,
    work,
    mode: options.script,
    place: editor?.place,
    removeCard,
    typedKey,
  })
  const flow = useConditions(fields, options)
  const { valueKey = 'field_sign' } = options
  const fieldsOf = ({ config, data }: LoadedRecord) => fillFields(config.table_field, data, valueKey)
  const versions = createVersions(fields)
  let ca_id = options.ca_id ?? editor?.parent.getApplicationId()
  const takeDraft = useFormDraft(fields, () => ({
    ...versions.getBase(),
    ownFiles: [...ownFiles],
  }))
  /** When a new record was begun. */
  let begunAt: number | undefined

  /** Gives the form other fields: those of its `definition`, or the user's own from before a reload. */
  function adopt(
    next: FormField[],
    { table_js, condition_field }: Partial<FormDefinition>,
    { draft, isStart, stored }: { draft?: FormDraft; isStart?: boolean; stored?: FlowConditions } = {},
  ): void {
    work.drop()
    uploads.drop()
    if (!editor) ownFiles.clear()
    fields.value = draft?.own ?? next
    flow.setConditionFields(condition_field, isStart, stored)
    script.take(table_js)
  }

  /** Asks the server for the first values of a new form, such as the user's name. After `start`, it does so only once. */
  let askSources = () => {}

  /**
   * Shows a new record, or a table's row as a card, with the values that are `given` for it. Gives true if the user's entries
   * from before a reload have come back. If the form is not `isInSight` yet, the page calls `askSources` as soon as it is,
   * so that the first values from the server are the newest.
   */
  function start(definition: FormDefinition, given?: ListRow, isInSight = true): boolean {
    begunAt = Date.now()
    const next = startFields(definition.table_field, given, valueKey)
    const draft = takeDraft(next)
    const isGiven = (field: FormField) =>
      given?.[field[valueKey]] != null || (draft !== undefined && textOf(field.value) !== '')
    versions.begin(given ? next : [], draft)
    adopt(next, definition, { draft, isStart: true })
    draft?.ownFiles.forEach((id) => ownFiles.add(id))
    askSources = () => {
      askSources = () => {}
      const tell = (field: FormField, id: string, value: unknown) =>
        fields.value.includes(field) && options.sourceDataChange?.({ id, value })
      for (const ask of systemSources(fields.value, isGiven, tell)) work.owe(ask)
    }
    if (isInSight) askSources()
    return draft !== undefined
  }

  /** Shows a saved record, with the user's entries from before a reload. A read-only form has no such entries or script. */
  function load({ config, data }: LoadedRecord, isReadOnly = false): void {
    const next = fieldsOf({ config, data })
    if (isReadOnly) for (const field of next) field.status = 0
    const draft = isReadOnly ? undefined : takeDraft(next)
    versions.begin(next, draft)
    ca_id = options.ca_id ?? data.main.ca_id
    adopt(next, isReadOnly ? { ...config, table_js: '' } : config, { draft, stored: data.main })
    for (const id of draft?.ownFiles ?? ownFileIds(next)) ownFiles.add(id)
    if (draft) void mergePresent({ config, data })
  }

  /**
   * Merges into the form what others have saved since the record was loaded. Where they and the user have changed the same
   * value, the user is asked once whose changes stand. Then this gives false: the user looks at the form and saves again.
   */
  async function mergePresent({ config, data }: LoadedRecord): Promise<boolean> {
    const present = fieldsOf({ config, data })
    const answer = await versions.merge(present)
    if (!answer) return false
    const { merged, isAgreed } = answer
    flow.stored.value = data.main
    for (const id of ownFileIds(present)) ownFiles.add(id)
    if (merged.length < fields.value.length || merged.some((field, index) => field !== fields.value[index])) {
      const own = deepCloneByJSON(fields.value)
      // The array stays the same. With a new one, `useConditions` would take this for a form that was just loaded.
      fields.value.splice(0, Infinity, ...merged)
      makeAnew({ own, present: versions.getBase().loaded })
      script.runAfterChange()
    }
    return isAgreed
  }

  /** Computes the values of `options.made` anew if the merge has mixed versions. A value that the user has typed stands. */
  function makeAnew(versions: Parameters<typeof areMixed>[1]): void {
    for (const { values, of, make } of options.made ?? []) {
      const isTyped = cells.value.some((cell) => values.includes(cell.field[valueKey]) && cell.isTouched)
      const isPart = (field: FormField) => [...values, ...of].includes(field[valueKey])
      if (!isTyped && areMixed(fields.value, versions, isPart)) make()
    }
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

  const { derive } = options
  if (derive) watch([fields, typedKey], derive, { deep: true })

  // Two pages lose nothing on Back: the page of rows edits its parent's table, and files for a PC's form are sent at once.
  if (editor?.place.rootId !== 'isKwList' && !options.throughPC) askBeforeLoss(hasEntries)

  // A blank form that was left open would still have the time at which it was begun, or the date of yesterday.
  onShow(() => {
    if (begunAt === undefined) return
    // A photo that has not been sent yet belongs to the time before, and so does a save whose answer was lost.
    const hasPhoto = tools.value?.isUploading() || uploads.waiting().length > 0
    if (hasEntries() || hasPhoto || versions.getBase().sent) return
    renewTimes(fields.value, begunAt)
    begunAt = Date.now()
  })

  onUnload(() => {
    // The page of rows has no save. What was typed last must reach the parent form, and the script must still run for it.
    if (editor?.place.rootId !== 'isKwList') return work.drop()
    finishTyping()
    script.catchUp()
  })

  const { isOpen } = useOwnPage()
  const held = { options, fields, cells, tools, sought, versions, ownFiles, work, uploads, script }
  const saveSteps = createSaveSteps(held)

  /** For the form's own fields, its row editors and `saveForm`, but not for pages. */
  const inside = markRaw({
    fields,
    cells,
    options,
    parent: editor?.parent,
    isOpen,
    tools,
    sought,
    typedKey,
    work,
    uploads,
    script,
    ownFiles,
    adopt,
    announce,
    removeCard,
    finishWork: script.finishWork,
    includeProject: flow.includeProject,
    getApplicationId: () => ca_id,
    isAsLoaded: ({ field, text }: Cell) =>
      versions.getBase().loaded.some(({ id, value }) => id === field.id && textOf(value) === text),
    // The steps of `saveForm`.
    ...saveSteps,
    mergePresent,
    getChanges: versions.getChanges,
    add,
    /** Whether a `record` of the server is the new one that was `sent`. */
    isAsSent: (record: LoadedRecord, sent: readonly FormField[]) => holdsAll(fieldsOf(record), sent),
    /** Whether a `record` of the server has the changes that were sent last. Gives undefined if no field was changed. */
    isStored: (record: LoadedRecord) => versions.areStored(fieldsOf(record)),
  })

  return markRaw({
    inside,
    fields,
    cells,
    typedKey,
    conditions: flow.conditions,
    /** Whether the user has changed a value on which the approval flow depends. */
    hasOwnConditions: () => flow.areOwn(versions.getBase().loaded),
    start,
    askSources: () => askSources(),
    load,
    /** For a page that asks a question before the save: the user should see a fault first. */
    showOwnFault: saveSteps.showOwnFault,
    /** Asks the server ahead of time which records there are, so that the save of a new one need not wait for that. */
    askAhead,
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
