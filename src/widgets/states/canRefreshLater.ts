import type { EffectScope } from 'vue'
import { whenWorthRetrying } from '@/shell'
import { useSessionStore } from '@/store'

/**
 * For a refresh that was lost: waits until another try makes sense, and gives whether the page is still there. Without that
 * try, the page may lack what the user has just saved. They would believe that the save has failed, and repeat it.
 */
export async function canRefreshLater(tries: number, scope: EffectScope | undefined): Promise<boolean> {
  const session = useSessionStore()
  const { restarts } = session
  await whenWorthRetrying(tries)
  // What was made after its page had opened has no scope. On the login page, its request would count as the end of a session,
  // and what was typed there would go.
  return session.restarts === restarts && scope?.active !== false
}
