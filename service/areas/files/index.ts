import type { ConsoleField, FormFile, IdCard } from '@/server/types'
import { createBucket, type Bucket } from '../../bucket/bucket.ts'
import { Refusal, signedInUser, text, type Area } from '../../call.ts'
import { DEMO_PEOPLE, QINGLING } from '../../people.ts'
import { fileAnswers } from './files.ts'

export interface FileRecord extends FormFile {
  key: string
  /** Empty for somebody without an account. */
  userId: string
  /** Absent when the file is the user's own. */
  companyId?: string
}

declare module '../../world.ts' {
  interface World {
    files: FileRecord[]
    bucket: Bucket
    /** The File fields on a PC that wait for a phone, each with the ids of the files that have come. */
    consoleFields: (ConsoleField & { fileIds: string[] })[]
  }
}

export const DEMO_CONSOLE_FIELD = {
  company_id: QINGLING,
  uid: DEMO_PEOPLE.master.id,
  sign: 'demo-upload',
  key: 'fujian',
}

export const files = {
  world: () => ({
    files: [],
    bucket: createBucket(),
    consoleFields: [{ ...DEMO_CONSOLE_FIELD, fileIds: [] }],
  }),
  answers: {
    api: {
      ...fileAnswers,

      // Nothing is read here: every ID photo shows the same made-up person.
      'POST /api/ocr/idcard'(call) {
        signedInUser(call)
        const bytes = Buffer.from(text(call, 'image_base64'), 'base64')
        if (bytes.subarray(0, 3).toString('hex') !== 'ffd8ff') throw new Refusal('图片格式不正确')
        const data: IdCard = {
          username: '钱多多',
          sex: '女',
          birth: '19920105',
          id_card: '330110199201050022',
        }
        return { msg: '识别成功', data }
      },
    },
  },
} satisfies Area
