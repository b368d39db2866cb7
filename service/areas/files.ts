import { randomUUID } from 'node:crypto'
import type { StoredFile } from '@/server/records'
import { BUCKET_NAME, issueCredentials } from '../bucket/bucket.ts'
import { oneOf, Refusal, signedInUser, text, type Area } from '../call.ts'
import type { FileRecord, User } from '../world.ts'

function addressedKey(url: string): string | undefined {
  if (!URL.canParse(url)) return undefined
  return decodeURIComponent(new URL(url).pathname).split(`/${BUCKET_NAME}/`)[1]
}

function mayDelete(user: User, file: FileRecord): boolean {
  return file.companyId ? file.companyId === user.currentCompanyId : file.userId === user.id
}

export const filesArea: Area = {
  'GET /oss/upload/index': ({ world }) => ({ data: issueCredentials(world.bucket) }),

  'POST /oss/file/save'(call) {
    const user = signedInUser(call)
    const [key, url] = [text(call, 'name'), text(call, 'url')]
    oneOf(call, 'bucket', [BUCKET_NAME])
    if (typeof call.fields.size !== 'number') throw new Refusal('参数 size 不正确')
    if (!call.world.bucket.objects.has(key) || addressedKey(url) !== key) throw new Refusal('文件不存在')
    const companyId = call.fields.no_company === 1 ? undefined : user.currentCompanyId
    if (companyId === '') throw new Refusal('请先加入企业')

    const stored: StoredFile = { id: randomUUID(), url }
    call.world.files.push({ ...stored, key, userId: user.id, companyId })
    return { msg: '上传成功', data: stored }
  },

  'POST /oss/file/del'(call) {
    const { world } = call
    const user = signedInUser(call)
    const ids = text(call, 'id').split(',')
    const files = world.files.filter((file) => ids.includes(file.id) && mayDelete(user, file))
    if (files.length < new Set(ids).size) throw new Refusal('文件不存在')
    world.files = world.files.filter((file) => !files.includes(file))
    for (const { key } of files) world.bucket.objects.delete(key)
    return { msg: '删除成功' }
  },
}
