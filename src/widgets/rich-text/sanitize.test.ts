import { expect, test } from 'vitest'
import { sanitize } from './sanitize'

const link = (href: string) => `<a data-href="${href}" role="link" tabindex="0">x</a>`

test.each([
  ['<p onclick="x()" class="frame" id="app">字<script>x()</script></p>', '<p>字</p>'],
  ['<form><input name="password"><button>登录</button></form>', '登录'],
  ['<iframe src="https://a.test"></iframe><style>*{}</style><svg onload="x()"></svg>', ''],
  [
    '<p style="position: fixed; color: red; background: url(//a.test)">字</p>',
    '<p style="color: red;">字</p>',
  ],
  ['<a href="https://a.test/b" target="_top">x</a>', link('https://a.test/b')],
  ['<a href="/pages/index">x</a>', link('/pages/index')],
  ['<a href="tel:400">x</a>', link('tel:400')],
  ['<a href=" jav&#9;ascript:x()">x</a><a href="mailto:a@b">x</a>', '<a>x</a><a>x</a>'],
  ['<a data-href="javascript:x()" href="data:image/png,x">x</a>', '<a>x</a>'],
  ['<img src="data:image/png;base64,AA" onerror="x()">', '<img src="data:image/png;base64,AA" alt="图片">'],
  ['<img src="data:text/html,x">', '<img alt="图片">'],
  [
    '<img src="/a/17040672000001%E5%A1%94%E5%90%8A.jpg?x=1" alt="">',
    '<img src="/a/17040672000001%E5%A1%94%E5%90%8A.jpg?x=1" alt="塔吊">',
  ],
  ['<img src="/a/IMG_2041.jpg" alt="塔吊">', '<img src="/a/IMG_2041.jpg" alt="塔吊">'],
])('%s', (html, clean) => {
  const box = document.createElement('div')
  box.append(sanitize(html) ?? '')
  expect(box.innerHTML).toBe(clean)
})
