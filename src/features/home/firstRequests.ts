// The two requests that the home tab waits for. An app that starts with the main page sends them before its file is there.
import { useMineStore, useSessionStore } from '@/store'
import { useGroupStore } from './groups'

const REQUESTS = {
  groups: () => useGroupStore().loadGroups(),
  user: () => useMineStore().userInfoAjax(),
}

type RequestName = keyof typeof REQUESTS

const sentEarly = new Map<RequestName, { restarts: number; answer: Promise<unknown> }>()

export function sendFirstRequests(): void {
  for (const name of ['groups', 'user'] as const) {
    sentEarly.set(name, { restarts: useSessionStore().restarts, answer: REQUESTS[name]() })
  }
}

/** Gives the answer to the request that was sent early, or sends a new one. */
export function takeRequest(name: RequestName): Promise<unknown> {
  const early = sentEarly.get(name)
  sentEarly.delete(name)
  return early?.restarts === useSessionStore().restarts ? early.answer : REQUESTS[name]()
}
