import { expect, test } from 'vitest'
import { fromEditable, toEditable } from './editable'

function edit(html: string, change: (box: HTMLElement) => void = () => undefined): string {
  const box = document.createElement('div')
  box.append(toEditable(html))
  change(box)
  // A paste brings it through the sanitiser again.
  const pasted = document.createElement('div')
  pasted.append(toEditable(box.innerHTML))
  return fromEditable(pasted.innerHTML)
}

const video = (name: string) => `<video src="https://a.test/${name}.mp4" width="300" controls=""></video>`

test.each([
  [
    'a table from a PC',
    '<table border="1" class="wide"><tbody><tr><td style="color: red; height: 40px;">字</td></tr></tbody></table>',
  ],
  ['a link', '<p><a href="https://a.test/b?c=1&amp;d" target="_blank">字</a></p>'],
  ['two videos', `<p>字</p>${video('a')}${video('b')}`],
  ['a video with sources', '<video controls=""><source src="https://a.test/a.mp4"></video>'],
  ['a divider', '<p>上</p><hr><p>下</p>'],
  ['a page', '<iframe src="https://player.test/1" width="300"></iframe>'],
])('%s survives the editor', (_what, html) => {
  expect(edit(html)).toBe(html)
})

test('a video that is moved or removed takes its address along', () => {
  const html = `<p>一</p>${video('a')}${video('b')}`
  expect(edit(html, (box) => box.append(box.querySelector('img') ?? ''))).toBe(
    `<p>一</p>${video('b')}${video('a')}`,
  )
  expect(edit(html, (box) => box.querySelector('img')?.remove())).toBe(`<p>一</p>${video('b')}`)
})

test.each([
  ['<img src="x" onerror="x()">', '<img src="x">'],
  ['<iframe src="javascript:x()" srcdoc="<script>x()</script>"></iframe>', '<iframe></iframe>'],
  [
    '<a href="javascript:x()">字</a><svg onload="x()"></svg><math><style><img onerror="x()"></style></math>',
    '<a>字</a><img>',
  ],
  [
    `<img data-embedded="${encodeURIComponent('<video src="a" onerror="x()"></video><script>x()</script>')}">`,
    '<video src="a" controls=""></video>',
  ],
  ['<img data-embedded="%E0%A4%A">字', '字'],
  ['<p> </p><p><br></p>', ''],
])('%s comes out as %s', (html, clean) => {
  expect(edit(html)).toBe(clean)
})
