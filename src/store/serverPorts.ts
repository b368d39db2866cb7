import type { ServerPorts } from '@/server/ports'
import { popup } from './popup'
import { useSessionStore } from './session'

/** What the stores offer to the request layers. */
export function serverPorts(): ServerPorts {
  const session = useSessionStore()
  return {
    getSession: () => ({ token: session.token, id: session.id, isSuspended: session.isSuspended }),
    runningRenewal: session.runningRenewal,
    outlivesRefusal: session.outlivesRefusal,
    slideSession: session.slide,
    showFailure: (dialog) => void popup.openFailure(dialog),
  }
}
