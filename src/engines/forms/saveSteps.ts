// The steps of `saveForm` that belong to the form itself: what it waits for, what it checks, and what it notes of a save.
import type { Ref } from 'vue'
import { deepCloneByJSON, isOn } from '@/lib'
import { commonApi, isRefusal, type FormField } from '@/server'
import { finishTyping, holdMask, refuse } from '@/shell'
import type { FormTools } from './formTypes'
import { untouch } from './model/cell'
import { heldFileIds } from './model/files'
import { findFault, type Fault } from './model/submit'
import type { PendingWork } from './pendingWork'
import type { ParentForm } from './useForm'
import type { FormScript } from './useFormScript'
import type { HeldUploads } from './useHeldUploads'
import type { FormVersions } from './versions'

interface SavedForm extends Pick<ParentForm, 'options' | 'cells' | 'ownFiles'> {
  fields: Ref<FormField[]>
  tools: Readonly<Ref<FormTools | undefined>>
  sought: Ref<readonly string[]>
  versions: FormVersions
  work: PendingWork
  uploads: HeldUploads
  script: FormScript
}

export function createSaveSteps(form: SavedForm) {
  const { options, fields, cells, tools, sought, versions, ownFiles, work, uploads, script } = form

  /** Takes the last keystroke, then waits for uploads, requests and the script. Gives false if one of them has failed. */
  async function finishEntries(): Promise<boolean> {
    finishTyping()
    for (const failed of uploads.waiting()) {
      await failed.retry()
      if (failed.files.value.length > 0) return false
    }
    const finishing = script.finishWork()
    const mask = work.isBusy() ? holdMask() : undefined
    return finishing.finally(() => mask?.release())
  }

  function showFault({ message, cells: faulty }: Fault): void {
    refuse(message)
    for (const { field } of faulty) options.unfold?.(field)
    sought.value = faulty.flatMap(({ keys }) => keys)
    void tools.value?.reveal(faulty)
  }

  /** Makes the page's own checks (`faultOf`). Gives true if there is a fault, which the user then sees. */
  function showOwnFault(): boolean {
    const fault = options.faultOf?.(fields.value)
    if (!fault) return false
    const { message, field } = typeof fault === 'string' ? { message: fault, field: undefined } : fault
    showFault({ message, cells: cells.value.filter((cell) => cell.field === field) })
    return true
  }

  /** The fields that the user has changed, and those that their choice has brought into sight. */
  function ownFields(): FormField[] {
    const changedIds = versions.getChanges().map(({ id }) => id)
    const wasHidden = (id: string) =>
      versions.getBase().loaded.some((old) => old.id === id && isOn(old.isHidden))
    return fields.value.filter(
      ({ id, isHidden }) => changedIds.includes(id) || (!isOn(isHidden) && wasHidden(id)),
    )
  }

  /** Waits for unfinished work, then checks the fields. Gives a copy of them, or nothing if the save cannot go on. */
  async function checkedFields(): Promise<FormField[] | undefined> {
    if (!(await finishEntries()) || showOwnFault()) return undefined
    const fault = findFault(options.checksChanges ? ownFields() : fields.value, options.missingText)
    if (fault) showFault(fault)
    return fault ? undefined : deepCloneByJSON(fields.value)
  }

  function noteSending<Answer>(answer: Promise<Answer>): Promise<Answer> {
    const sent = versions.noteSending(answer)
    answer.catch((error: unknown) => {
      // The save may have arrived. Then the record on the server has these files, so nobody may delete them.
      if (!isRefusal(error)) for (const id of heldFileIds(sent)) ownFiles.delete(id)
    })
    return answer
  }

  /** Forgets which fields were changed, and deletes removed files, which the record has needed until now. */
  function finishSave(): void {
    versions.noteSaved()
    fields.value.forEach(untouch)
    const held = heldFileIds(fields.value)
    for (const id of [...ownFiles].filter((own) => !held.includes(own))) {
      ownFiles.delete(id)
      commonApi.api_file_del({ id }, { loading: false, noErrTip: true }).catch(() => undefined)
    }
  }

  return { finishEntries, showFault, showOwnFault, checkedFields, noteSending, finishSave }
}
