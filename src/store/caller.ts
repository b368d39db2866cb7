import { reactive, readonly, toRef } from 'vue'
import type { Caller } from '@/server'
import { useOwnPage } from '@/shell'
import { useMineStore } from './mine'

const CALLER = Symbol('caller')

/**
 * The company and the user that a page works for, to be spread into its requests. They stay as they were when the page was
 * opened, even if the user switches company. On the main page and its tabs, they follow the switch.
 */
export function useCaller(): Readonly<Caller> {
  const { path, share } = useOwnPage()
  const mine = useMineStore()
  return share(CALLER, () => {
    if (path !== 'pages/index') return { ...mine.caller }
    return readonly(
      reactive({ company_id: toRef(() => mine.caller.company_id), uid: toRef(() => mine.caller.uid) }),
    )
  })
}
