// Says so on the splash screen when the app cannot start. Written for engines too old for the app itself.
;(function () {
  function explain() {
    var text = document.getElementById('splash-text')
    if (!text || window.quenvoroHasStarted) return
    text.textContent = window.structuredClone
      ? '应用加载失败，请检查网络后刷新页面。'
      : '当前浏览器版本过低，请升级后再使用Quenvoro。'
  }
  if (document.readyState === 'complete') explain()
  else window.addEventListener('load', explain)
})()
