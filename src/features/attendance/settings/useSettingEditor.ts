import { reactive } from 'vue'
import type { KeyOf, Versions } from '@/lib'
import type { Arrival } from '@/server'
import { isSure } from '@/store'
import { useLoad, useSubmit, useUnsaved } from '@/widgets'

interface EditorPage {
  query: { id?: string }
  close: () => void
}

interface Course<Draft extends object, Form extends object> {
  create: () => Draft
  fetchDraft: (id: string) => Promise<Draft>
  keyOf?: KeyOf
  /** For a draft whose parts only make sense together. */
  merge?: (versions: Versions<Draft>) => Draft
  /** Gives nothing once it has told the user what is missing. */
  toForm: (draft: Draft) => Form | undefined
  store: (form: Form & { id?: string }, arrival?: Arrival) => Promise<unknown>
  remove: (query: { id: string }) => Promise<unknown>
}

/** One of the company's attendance settings, new or stored. Whatever lists it asks anew when it shows again. */
export function useSettingEditor<Draft extends object, Form extends object>(
  { query: { id }, close }: EditorPage,
  { create, fetchDraft, keyOf, merge, toForm, store, remove }: Course<Draft, Form>,
) {
  const load = useLoad(() =>
    id ? fetchDraft(id).then((draft) => reactive(draft) as Draft) : (reactive(create()) as Draft),
  )
  const { takeNewer } = useUnsaved(() => load.data.value, { keyOf, merge })

  const { submit: save } = useSubmit(async (draft: Draft) => {
    const arrival = id ? await takeNewer(() => fetchDraft(id)) : {}
    if (!arrival) return
    const form = toForm(draft)
    if (!form) return
    await store({ ...form, ...(id && { id }) }, arrival)
    close()
  })

  const { submit: removeStored } = useSubmit(async () => {
    if (!id || !(await isSure('确定删除吗？'))) return
    await remove({ id })
    close()
  })

  return { isNew: !id, load, save, remove: removeStored }
}

export type SettingEditor<Draft extends object> = ReturnType<typeof useSettingEditor<Draft, object>>
