// What a new form fills in by itself: the time, and what the server knows, such as the user's name.
import type { Ref } from 'vue'
import { companyApplicationApi, isRefusal, reportUnhandled, type FormField } from '@/server'
import { onShow } from '@/shell'
import { currentProject, useMineStore } from '@/store'
import type { FormOptions } from './formTypes'
import { renewTimes } from './model/makeFields'
import type { Job, PendingWork } from './pendingWork'

interface NewForm {
  fields: Ref<FormField[]>
  hasEntries: () => boolean
  work: PendingWork
}

export function useFirstValues({ fields, hasEntries, work }: NewForm, { sourceDataChange }: FormOptions) {
  let timesSetAt: number | undefined
  let requests: Job[] = []

  // A form that nobody has filled in yet may stay open overnight. Its default times then have to be those of the morning.
  onShow(() => {
    if (timesSetAt === undefined || hasEntries()) return
    renewTimes(fields.value, timesSetAt)
    timesSetAt = Date.now()
  })

  function requestFor(field: FormField, id: string): Job {
    const atStart = field.value

    async function fill(): Promise<void> {
      const query = { ...useMineStore().caller, formId: id, project_sn: currentProject().sn }
      const value = (await companyApplicationApi.api_systemSource_source(query)).data?.source
      // What the user or the script has entered meanwhile is newer.
      if (!value || field.isTouched || field.value !== atStart) return
      Object.assign(field, { value })
      if (fields.value.includes(field)) await sourceDataChange?.({ id, value })
    }

    return async () => {
      try {
        await fill()
        return true
      } catch (error) {
        reportUnhandled(error)
        // The form repeats a failed request before each save. What was refused would be refused each time.
        return isRefusal(error)
      }
    }
  }

  return {
    /** For fields that have just been set, with their default times. Only those that are not given need a request. */
    prepareRequests(isGiven: (field: FormField) => boolean): void {
      timesSetAt = Date.now()
      requests = fields.value.flatMap((field) => {
        const { element, fromId } = field
        if (!fromId || isGiven(field) || (element !== 'Textbox' && element !== 'Bringback')) return []
        return useMineStore().isUserLoaded ? requestFor(field, fromId) : []
      })
    },

    /** Sends the requests that have not been sent yet. */
    sendRequests: () => requests.splice(0).forEach(work.startWithRetry),
  }
}
