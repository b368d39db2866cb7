import { push } from '@/shell'

/** Shows what an application is for. `htmltext` is its `app_detail`. */
export function openExplanation(titleText: string, htmltext = ''): void {
  push('pages/login/richtext', {}, { htmltitle: `【${titleText}】说明`, htmltext })
}
