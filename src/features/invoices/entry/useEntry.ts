// The course of one invoice or income: typed in, looked at, changed or restored. `EntryPage` draws it.
import { markRaw, ref } from 'vue'
import type { FlowForSave } from '@/engines/approval'
import { saveForm, type Form, type LoadedRecord, type NewForm } from '@/engines/forms'
import { useSubmit } from '@/saving'
import type { FormField } from '@/server'
import { onAppReturn, onOutdated, onShow } from '@/shell'
import { useLoad } from '@/widgets'

/** What `usePage` gives. */
interface EntryOfPage {
  close: (saved?: readonly FormField[]) => void
  closeSoon: () => Promise<void>
  query: {
    ca_id: string
    app_id?: string
    /** None for a new entry. */
    id?: string
    /** Its entry in the recycle bin. */
    recycleId?: string
  }
}

interface EntryOptions<Loaded> extends Pick<NewForm<FlowForSave>, 'getRest' | 'send'> {
  /** Only needed where new entries are made. */
  fetchAlike?: NewForm<FlowForSave>['fetchAlike']
  /** The saved entry is changed, and not only looked at. */
  isEdit: boolean
  fill: () => Promise<Loaded> | Loaded
  fetchSaved: (id: string) => Promise<LoadedRecord>
  openEditor: () => Promise<readonly FormField[] | undefined>
}

export function useEntry<Loaded>(
  page: EntryOfPage,
  form: Form,
  {
    isEdit,
    fill,
    fetchSaved,
    fetchAlike = () => Promise.resolve([]),
    openEditor,
    ...sending
  }: EntryOptions<Loaded>,
) {
  const { ca_id, app_id, id } = page.query
  const isView = id !== undefined && !isEdit
  const log = { data_id: id, ca_id, app_id }

  const load = useLoad(fill)
  /** The key of the entry's logs. Each new count loads them anew. */
  const shownCount = ref(0)

  const { busy, submit: save } = useSubmit(async () => {
    const saved = await saveForm(form, {
      ...sending,
      ...(isEdit && id
        ? { is: 'saved', fetchPresent: () => fetchSaved(id), log }
        : { is: 'new', fetchAlike, fetchSaved }),
    })
    if (saved) page.close(saved.fields)
  })

  function refresh(): void {
    if (!isView) return
    void load.refresh()
    shownCount.value++
  }

  async function toEditFn(): Promise<void> {
    // After a save, the page must not show the old values while the new ones load.
    if (await openEditor()) void load.startOver()
  }

  onShow((reason) => reason === 'page' && refresh())
  // Without the logs, which would tell of it if the phone has no network then.
  if (isView) onAppReturn(load.refresh)
  onOutdated(refresh)

  return markRaw({ page, form, isEdit, isView, load, shownCount, busy, save, toEditFn })
}

export type Entry<Loaded> = ReturnType<typeof useEntry<Loaded>>
