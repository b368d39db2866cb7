// Says so on the splash screen when the app cannot start, and narrows the built page's security policy. Written for engines too old
// for the app itself.
;(function () {
  function narrowPolicy() {
    // Container queries came with Safari 16, as did the word for WebAssembly alone.
    var isOldSafari = /Apple/.test(navigator.vendor) && !CSS.supports('container-type', 'size')
    if (isOldSafari || !document.querySelector('[http-equiv=Content-Security-Policy]')) return
    var policy = document.createElement('meta')
    policy.httpEquiv = 'Content-Security-Policy'
    policy.content = "script-src 'self' 'wasm-unsafe-eval'"
    document.head.appendChild(policy)
  }

  function explain() {
    var text = document.getElementById('splash-text')
    if (!text || window.quenvoroHasStarted) return
    text.textContent = window.structuredClone
      ? '应用加载失败，请检查网络后点击此处重试。'
      : '当前浏览器版本过低，请升级，或换一个浏览器打开。'
    text.onclick = function () {
      location.reload()
    }
  }
  if (document.readyState === 'complete') explain()
  else window.addEventListener('load', explain)
  narrowPolicy()
})()
