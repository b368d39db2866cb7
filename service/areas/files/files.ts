import { posix } from 'node:path'
import type { StoredFile } from '@/server/types'
import { BUCKET_NAME, issueCredentials } from '../../bucket/bucket.ts'
import { oneOf, Refusal, signedInUser, text, type Answers, type Call } from '../../call.ts'
import { nextId } from '../../world.ts'
import type { User } from '../accounts/world.ts'
import type { FileRecord } from './index.ts'

function addressedKey(url: string): string | undefined {
  if (!URL.canParse(url)) return undefined
  return decodeURIComponent(new URL(url).pathname).split(`/${BUCKET_NAME}/`)[1]
}

function mayUse(user: User, file: FileRecord): boolean {
  return file.companyId ? file.companyId === user.currentCompanyId : file.userId === user.id
}

/** Notes an object of the bucket as a file, under the name that `nameField` holds. */
function register(call: Call, nameField: string, userId: string, companyId?: string): StoredFile {
  const [key, url] = [text(call, 'name'), text(call, 'url')]
  oneOf(call, 'bucket', [BUCKET_NAME])
  if (typeof call.fields.size !== 'number') throw new Refusal('参数 size 不正确')
  if (!call.world.bucket.objects.has(key) || addressedKey(url) !== key) throw new Refusal('文件不存在')

  const { name: title, ext } = posix.parse(text(call, nameField))
  const stored = { id: nextId(call.world), url }
  call.world.files.push({ ...stored, title, type: ext.slice(1), key, userId, companyId })
  return stored
}

export const fileAnswers: Answers = {
  'GET /oss/upload/index': ({ world }) => ({ data: issueCredentials(world.bucket) }),

  'POST /oss/file/save'(call) {
    const user = signedInUser(call)
    const companyId = call.fields.no_company === 1 ? undefined : user.currentCompanyId
    if (companyId === '') throw new Refusal('请先加入企业')
    return {
      msg: '上传成功',
      data: register(call, call.fields.originalName ? 'originalName' : 'name', user.id, companyId),
    }
  },

  // The link's sign stands for the sign-in.
  'POST /oss/file_out/phone_save'(call) {
    const names = ['company_id', 'uid', 'sign', 'key'] as const
    const waiting = call.world.consoleFields.find((field) =>
      names.every((name) => field[name] === text(call, name)),
    )
    if (!waiting) throw new Refusal('二维码已失效，请在电脑端刷新')
    const { id } = register(call, 'file_name', waiting.uid, waiting.company_id)
    waiting.fileIds.push(id)
    return { msg: '上传成功', data: { id } }
  },

  // Of people without an account, only the company is known whose record they answer.
  'POST /oss/file_out/save'(call) {
    const company = call.world.companies.find(({ id }) => id === text(call, 'company_id'))
    if (!company) throw new Refusal('企业不存在')
    return { msg: '上传成功', data: register(call, 'name', '', company.id) }
  },

  'POST /oss/file_out/del'(call) {
    const { world } = call
    const id = text(call, 'id')
    const companyId = text(call, 'company_id')
    const file = world.files.find((held) => held.id === id && held.companyId === companyId && !held.userId)
    const isInUse = world.records.some(({ reply }) => reply?.reply_file?.some((held) => held.id === id))
    if (!file || isInUse) throw new Refusal('文件不存在')
    world.files = world.files.filter((held) => held !== file)
    world.bucket.objects.delete(file.key)
    return { msg: '删除成功' }
  },

  // There is no converter here, so a document is its own preview.
  'GET /oss/imm/index'(call) {
    const user = signedInUser(call)
    const id = text(call, 'id')
    const file = call.world.files.find((held) => held.id === id && mayUse(user, held))
    if (!file) throw new Refusal('文件不存在')
    return { data: { url: new URL(file.url, `${call.origin}/${BUCKET_NAME}/`).href } }
  },

  'POST /oss/file/del'(call) {
    const { world } = call
    const user = signedInUser(call)
    const ids = text(call, 'id').split(',')
    const files = world.files.filter((file) => ids.includes(file.id) && mayUse(user, file))
    if (files.length < new Set(ids).size) throw new Refusal('文件不存在')
    world.files = world.files.filter((file) => !files.includes(file))
    for (const { key } of files) world.bucket.objects.delete(key)
    return { msg: '删除成功' }
  },
}
