import { reactive } from 'vue'
import { type KeyOf, useAdding, useSubmit, useUnsaved } from '@/saving'
import { attendSettingRequests, type Arrival, type AttendSettings } from '@/server'
import { refuse } from '@/shell'
import { isSure } from '@/store'
import { useLoad } from '@/widgets'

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
  store: (form: Form & { id?: string }, arrival?: Arrival) => Promise<unknown>
  remove: (query: { id: string }) => Promise<unknown>
}

/** Edits one of the company's attendance settings, new or stored. Every list of settings loads again when it is shown. */
export function useSettingEditor<Draft extends object, Form extends object>(
  { query: { id }, close }: EditorPage,
  { kind, create, fetchDraft, keyOf, faultOf, toForm, store, remove }: EditedSetting<Draft, Form>,
) {
  const load = useLoad(() =>
    id ? fetchDraft(id).then((draft) => reactive(draft) as Draft) : (reactive(create()) as Draft),
  )
  const { prepareSave } = useUnsaved(() => load.data.value, { keyOf, toForm })
  const { add } = useAdding()
  /** In its form, the name of a group is called `group_name`. */
  const fetchNamed = async () =>
    (await attendSettingRequests.fetchAll()).data[kind].map(({ id, name }) => ({
      id,
      name,
      group_name: name,
    }))

  const { submit: save } = useSubmit(async (draft: Draft) => {
    if (id && !(await prepareSave(() => fetchDraft(id)))) return
    const fault = faultOf?.(draft)
    if (fault) return refuse(fault)
    const form = toForm(draft)
    if (await (id ? store({ ...form, id }) : add(form, fetchNamed, store))) close()
  })

  const { submit: removeStored } = useSubmit(async () => {
    if (!id || !(await isSure('确定删除吗？'))) return
    await remove({ id })
    close()
  })

  return { isNew: !id, load, save, remove: removeStored }
}

export type SettingEditor<Draft extends object> = ReturnType<typeof useSettingEditor<Draft, object>>
