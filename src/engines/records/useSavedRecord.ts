// A saved record, which is looked at, modified, voided or restored. `SavedRecord` draws it.
import { computed, markRaw, shallowRef } from 'vue'
import { isCirculation, withStarter } from '@/engines/approval'
import { saveForm } from '@/engines/forms'
import { isOn } from '@/lib'
import { useSubmit } from '@/saving'
import type { AppType, RecordLocks, RecordValues, RecordView } from '@/server'
import { noteOutdated, onAppReturn, onOutdated, onSuspend, openAddress, refuse, useOwnPage } from '@/shell'
import type { Address } from '@/shell'
import { useCaller } from '@/store'
import { useLoad } from '@/widgets'
import type { RecordSource } from './recordSource'
import { useRecordForm } from './useRecordForm'

export interface RecordQuery {
  ca_id: string
  id: string
  app_id?: string
  type: 'look' | 'edit'
  /** "yes": the record was opened from a project. The page shows its reply, and offers no changes. */
  isproject?: string
  /** Set: a message has opened the record, and counts as read once the record is shown. */
  infoReadChange?: string
  /** The id of the record's entry in the recycle bin. */
  recycleId?: string
}

export interface RecordMessage {
  /** The record has been voided or modified. */
  refreshList?: () => unknown
  infoReadChange?: () => void
}

/** What `usePage` gives a details page. */
interface DetailsPage {
  query: RecordQuery
  message?: RecordMessage
  close: () => void
  closeSoon: () => Promise<void>
}

/** A record as its page shows it. Without `main`, the locks stand in `data` itself. */
interface ShownRecord extends Pick<RecordView, 'flow' | 'log' | 'reply'> {
  data: RecordLocks & { main?: RecordValues }
  config?: Partial<RecordView['config']>
}

interface SavedRecordOptions extends RecordSource {
  /** The page on which the record is modified. By default that is this page, opened once more. */
  editAddress?: () => Address | undefined
}

export function useSavedRecord(page: DetailsPage, { editAddress, ...source }: SavedRecordOptions) {
  const { query, message } = page
  const { ca_id, id, app_id } = query
  const isEdit = query.type === 'edit' && !query.recycleId
  const log = { data_id: id, ca_id, app_id }
  const { path, isOpen, takeKept, untilToastIsRead } = useOwnPage()
  const caller = useCaller()

  const { form, preview, isurgent, sendingFor } = useRecordForm(query, source)
  const view = shallowRef<ShownRecord>()
  /** Whether the record was urgent when it was loaded. */
  let wasUrgent = false
  onSuspend(() => (isurgent.value === wasUrgent ? undefined : { isurgent: isurgent.value }))

  async function fetchRecord() {
    const record = await source.fetchRecord({ ...caller, ca_id, id })
    return record && withStarter(record)
  }

  const owner = () => ({
    ...caller,
    company_id: view.value?.data.main?.company_id ?? caller.company_id,
    ca_id,
  })
  const appStyle = computed<AppType>(() => (isCirculation(view.value?.config?.app_type) ? 1 : 2))
  const canChange = computed(() => {
    const locks = view.value?.data.main ?? view.value?.data
    return locks !== undefined && !locks.is_edit && !locks.is_repeal && query.isproject !== 'yes'
  })

  function show(record: ShownRecord): void {
    view.value = record
    wasUrgent = isOn(record.config?.expedite_status)
    isurgent.value = (takeKept('isurgent') as boolean | undefined) ?? wasUrgent
  }

  const load = useLoad(async () => {
    const record = await fetchRecord()
    if (!record || !isOpen()) return
    show(record)
    if (isEdit && !canChange.value) {
      // An approver has decided since the page below was opened, which still offers to modify the record.
      refuse('该数据已不能修改')
      noteOutdated()
      return page.close()
    }
    form.load(record, !isEdit)
    if (query.infoReadChange) message?.infoReadChange?.()
    if (!isEdit) return
    const subject = { ...owner(), app_type: appStyle.value, project_sn: record.data.main.project_sn }
    preview.start({ ...subject, flow_condition: form.conditions.value }, record.flow ?? [])
  })

  /** After a change of the record: tells the page that opened this one, and closes this one. */
  function leaveChanged(): void {
    message?.refreshList?.()
    page.close()
  }

  const leaveSoon = () => untilToastIsRead().then(leaveChanged)

  async function fetchPresent() {
    const present = await fetchRecord()
    if (present) preview.noteRunningFlow(present.flow ?? [])
    return present
  }

  const { busy, submit: tijiaoEdit } = useSubmit(async () => {
    const saved = await saveForm(form, {
      is: 'saved',
      ...sendingFor({ ...owner(), id }),
      fetchPresent,
      log,
    })
    // The user may have left this page during the save.
    if (saved && isOpen()) await leaveSoon()
  })

  async function refreshView(): Promise<void> {
    const present = await fetchRecord()
    // A save that has begun meanwhile fetches the present record itself.
    if (!present || busy.value) return
    // Somebody may have locked the record since.
    view.value = present
  }

  onOutdated(isEdit ? refreshView : load.refresh)
  // Whoever waits for an approval may leave the record open, and look at it again after hours.
  if (!isEdit) onAppReturn(load.refresh)

  function tijiaoEditJin(): void {
    const here = { path, query: { ca_id, id, app_id, type: 'edit' } }
    openAddress(editAddress?.() ?? here, { refreshList: leaveChanged } satisfies RecordMessage)
  }

  return markRaw({
    page,
    isEdit,
    /** Beside the flow, the tabs hold the logs. A built-in application shows them even where there is no flow to edit. */
    hasAllTabs: !isEdit || source.isBuiltIn,
    load,
    view,
    /** For a part of the page that has loaded the record itself. */
    show,
    form,
    preview,
    isurgent,
    appStyle,
    canChange,
    busy,
    tijiaoEdit,
    tijiaoEditJin,
    leaveSoon,
  })
}
