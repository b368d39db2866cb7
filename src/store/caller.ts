import { reactive, readonly, toRef } from 'vue'
import type { Caller } from '@/server'
import { useOwnPage } from '@/shell'
import { useMineStore } from './mine'

const CALLER = Symbol('caller')

/**
 * The company and the user that a page works for, to be spread into its requests: those with which it was opened,
 * whatever the user switches to meanwhile. The main page and its tabs follow the current ones.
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
