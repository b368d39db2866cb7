import { expect, test } from 'vitest'
import { refusalOf } from './fileKinds'

test.each([
  ['all', ['a.b.PDF', 'c.7z'], undefined],
  ['all', ['a.png', 'b.png', 'c.png'], '最多只能上传5个附件'],
  ['all', ['a.png', 'large.png'], '单个文件请勿超过1MB'],
  ['all', ['pdf'], '存在不支持的文件格式，该组件只能进行文档、图片、压缩包、音频、视频的上传！'],
  ['pictures', ['a.png', 'b.pdf'], '该组件只能进行图片上传！'],
  ['documents', ['a.png'], '该组件只能进行文档上传！'],
  ['pic_doc', ['a.png', 'b.zip'], '该组件只能进行文档或图片上传！'],
  [undefined, ['a.exe'], undefined],
] as const)('a field for %s answers %j with %s', (uploadType, names, refusal) => {
  const files = names.map((name) => ({ name, size: 1024 * 1024 + (name.startsWith('large') ? 1 : 0) }))
  expect(refusalOf(files, { count: 2, initCount: 5, fileSize: 1, uploadType })).toBe(refusal)
})
