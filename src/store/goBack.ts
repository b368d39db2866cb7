import { pressBack, relaunch } from '@/shell'
import { useSessionStore } from './session'

/** What a back arrow does. A page that was opened by a link has nothing below it, and leads to the start. */
export function goBack(): void {
  if (!pressBack('arrow')) relaunch(useSessionStore().token ? 'pages/index' : 'pages/login/index')
}
