import type { ConsoleField, FormFile } from '@/server/types'
import { createBucket, type Bucket } from '../../bucket/bucket.ts'
import type { Area } from '../../call.ts'
import { DEMO_PEOPLE, QINGLING } from '../../people.ts'
import { fileAnswers } from './files.ts'

export interface FileRecord extends FormFile {
  key: string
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
  answers: { api: fileAnswers },
} satisfies Area
