import { popup } from '@/store'

export function tellFault(content: string): void {
  popup.open({ title: '提示', content, showCancel: false })
}
