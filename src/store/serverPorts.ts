import type { ServerPorts } from '@/server/ports'
import { useOtherDevices } from './otherDevices'
import { popup } from './popup'
import { useSessionStore } from './session'

/** What the stores offer to the request layers. */
export function serverPorts(): ServerPorts {
  const session = useSessionStore()
  const otherDevices = useOtherDevices()
  return {
    getSession: () => ({ token: session.token, restarts: session.restarts }),
    takeRefusal: session.takeRefusal,
    prolongSession: session.prolong,
    runningCompanyCheck: otherDevices.runningCheck,
    checkCompany: () => void otherDevices.checkCompany(),
    showFailure: (dialog) => void popup.openFailure(dialog),
  }
}
