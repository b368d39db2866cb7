import type { Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    'pages/custom/update/platform-upgrade-popup': Page<{ local_storage_key: '__package_info__' }>
  }
}
