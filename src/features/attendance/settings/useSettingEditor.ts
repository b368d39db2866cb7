import { useSubmit, type KeyOf } from '@/saving'
import { attendSettingRequests, type Arrival, type AttendSettings } from '@/server'
import { refuse } from '@/shell'
import { isSure } from '@/store'
import { useEditor } from '@/widgets'

interface EditorPage {
  query: { id?: string }
  close: () => void
}

interface EditedSetting<Draft extends object, Form extends object> {
  /** The list of `fetchAll` in which these records stand. */
  kind: keyof AttendSettings
  create: () => Draft
  fetchDraft: (id: string) => Promise<Draft>
  keyOf?: KeyOf
  faultOf?: (draft: Draft) => string | undefined
  toForm: (draft: Draft) => Form
  store: (form: Form & { id?: string }, arrival: Arrival) => Promise<unknown>
  remove: (query: { id: string }) => Promise<unknown>
}

/** Edits one of the company's attendance settings, new or stored. Every list of settings loads again when it is shown. */
export function useSettingEditor<Draft extends object, Form extends object>(
  { query: { id }, close }: EditorPage,
  { kind, create, fetchDraft, keyOf, faultOf, toForm, store: send, remove }: EditedSetting<Draft, Form>,
) {
  /** In its form, the name of a group is called `group_name`. */
  const fetchAlike = async () =>
    (await attendSettingRequests.fetchAll()).data[kind].map(({ id, name }) => ({
      id,
      name,
      group_name: name,
    }))

  const { load, store } = useEditor({
    id,
    create,
    fetchStored: fetchDraft,
    fetchAlike,
    keyOf,
    toForm,
    send: (draft, arrival) => send({ ...toForm(draft), id }, arrival),
  })

  const { submit: save } = useSubmit(async (draft: Draft) => {
    const fault = faultOf?.(draft)
    if (fault) return refuse(fault)
    if (await store(draft)) close()
  })

  const { submit: removeStored } = useSubmit(async () => {
    if (!id || !(await isSure('确定删除吗？'))) return
    await remove({ id })
    close()
  })

  return { isNew: !id, load, save, remove: removeStored }
}

export type SettingEditor<Draft extends object> = ReturnType<typeof useSettingEditor<Draft, object>>
