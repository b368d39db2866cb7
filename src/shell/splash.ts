declare global {
  interface Window {
    /** Tells `boot.js` that the engine could run the app's script. */
    quenvoroHasStarted?: boolean
  }
}

export function closeSplash(): void {
  document.getElementById('splash')?.remove()
}

/** Says on the splash screen that the start has failed, so that nobody waits in front of it. */
export function showStartFailure(error: unknown): void {
  reportError(error)
  const text = document.getElementById('splash-text')
  if (!text) return
  text.textContent = '应用加载失败，请检查网络后点击此处重试。'
  text.onclick = () => location.reload()
}
