import type { ServerPorts } from '@/server/ports'
import { useCompanyOfPages } from './companyOfPages'
import { popup } from './popup'
import { useSessionStore } from './session'

/** What the stores offer to the request layers. */
export function serverPorts(): ServerPorts {
  const session = useSessionStore()
  const companyOfPages = useCompanyOfPages()
  return {
    getSession: () => ({ token: session.token, restarts: session.restarts }),
    takeRefusal: session.takeRefusal,
    prolongSession: session.prolong,
    runningCompanyCheck: companyOfPages.runningCheck,
    checkCompany: () => void companyOfPages.checkCompany(),
    showFailure: (dialog) => void popup.openFailure(dialog),
  }
}
