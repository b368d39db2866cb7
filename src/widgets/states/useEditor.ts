import { reactive } from 'vue'
import { useAdding, useUnsaved, type KeyOf } from '@/saving'
import { SEND_AGAIN, type Arrival } from '@/server'
import { useLoad } from './useLoad'

interface Edited<Draft extends object, Stored extends { id: string }, Answer> {
  /** Something new has none yet. */
  id?: string
  create: () => Draft
  fetchStored: (id: string) => Promise<Draft>
  /** Gives the list in which something new will stand. */
  fetchAlike: (sent: Draft) => Promise<readonly Stored[]>
  send: (draft: Draft, arrival: Arrival<Stored>) => Promise<Answer>
  /** These two are for `useUnsaved`. */
  keyOf?: KeyOf
  toForm?: (draft: Draft) => unknown
}

/**
 * Edits one record, new or stored. `load` is for the `LoadView` around the inputs, and Back asks before these are lost. `store`
 * merges a change with those of others, and sees to it that something new is stored once. It gives nothing if nothing was sent:
 * the user has left, or does not want to send it again.
 */
export function useEditor<Draft extends object, Stored extends { id: string }, Answer>({
  id,
  create,
  fetchStored,
  fetchAlike,
  send,
  keyOf,
  toForm,
}: Edited<Draft, Stored, Answer>) {
  const load = useLoad(() =>
    id ? fetchStored(id).then((stored) => reactive(stored) as Draft) : (reactive(create()) as Draft),
  )
  const { prepareSave } = useUnsaved(() => load.data.value, { keyOf, toForm })
  const { add } = useAdding()

  async function store(draft: Draft) {
    if (!id) return add(draft, fetchAlike, send)
    return (await prepareSave(() => fetchStored(id))) ? send(draft, SEND_AGAIN) : undefined
  }

  return { load, store }
}
