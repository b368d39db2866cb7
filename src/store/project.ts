import { storage } from '@/shell'

declare module '@/shell' {
  interface StorageTable {
    /** The current project; both texts are empty when there is none. */
    project_sn: { title: string; sn: string }
  }
}

export function forgetProject(): void {
  storage.set('project_sn', { title: '', sn: '' })
}
