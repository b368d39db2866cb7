import { isObject } from '@/lib'
import type { FlowChoice, FlowMember } from '@/server'
import { storage } from '@/shell'
import type { Picks } from './picks'

declare module '@/shell' {
  interface StorageTable {
    /** A company's last picks, by `node_id`. The key begins with the company's id. */
    [key: `${string}flowStorge`]: Partial<Record<string, Pick<FlowChoice, 'range'> | null>>
  }
}

export function recallPicks(companyId: string): Picks {
  const entries = Object.entries(storage.get(`${companyId}flowStorge`) ?? {}).map(([node_id, choice]) => {
    const approvals = choice?.range?.approvals
    return [node_id, Array.isArray(approvals) ? approvals.filter(isObject) : undefined] as const
  })
  return Object.fromEntries(entries)
}

export function rememberPicks(companyId: string, node_id: string, approvals: FlowMember[]): void {
  const key = `${companyId}flowStorge` as const
  storage.set(key, { ...storage.get(key), [node_id]: { range: { approvals } } })
}
