import { expect, test } from 'vitest'
import { previewOf } from './previewOf'

test.each([
  [
    '<p>关于<b>检查</b></p><img alt="a" src="https://a.test/1.png"><img src="2.png">',
    'https://a.test/1.png',
    '关于检查',
  ],
  [
    '<style>p{}</style><!-- 注释 --><p>正文</p><img src="file:///C:/1.png"><IMG SRC="2.png">',
    '2.png',
    '正文',
  ],
  ['合计5.1<div>5.2上班<br>完</div><p><br></p>', undefined, '合计5.1 5.2上班 完'],
  ['<script>x()</script>字<img src="javascript:x()">', undefined, '字'],
  [`<!--${'x'.repeat(50_000)}--><p>很远的正文</p>`, undefined, '很远的正文'],
  ['', undefined, ''],
])('%.60s', (html, cover, text) => {
  expect(previewOf(html)).toEqual({ cover, text })
})

test('hostile markup costs no more time than its length', () => {
  const start = performance.now()
  previewOf(`${'<img '.repeat(40_000)}>${'<img '.repeat(40_000)}`)
  expect(performance.now() - start).toBeLessThan(2000)
})
