import { createApp } from 'vue'
import { systemInfo } from '@/device'
import { closeSplash, storage } from '@/shell'

declare module '@/shell' {
  interface StorageTable {
    privacyConsent: true
  }
}

/** In the Android wrapper nothing may happen before the user has accepted the agreements, once. */
export async function awaitFirstStartConsent(): Promise<void> {
  if (!systemInfo.isWrapper || systemInfo.os !== 'android' || storage.get('privacyConsent')) return

  const { default: ConsentDialog } = await import('./components/ConsentDialog.vue')
  await new Promise<void>((resolve) => {
    const dialog = createApp(ConsentDialog, { onAccept })
    function onAccept() {
      storage.set('privacyConsent', true)
      dialog.unmount()
      resolve()
    }
    dialog.mount('#app')
    closeSplash()
  })
}
