import { expect, test } from 'vitest'
import type { MsgRecord } from '@/server'
import { oncePerRecord } from './messageFilter'

test('several messages of a record are shown once, and records of two kinds with one number both', () => {
  const message = (msg_id: string, url: string) => ({ msg_id, url, skip_id: '57' }) as MsgRecord
  const messages = [message('1', 'bond'), message('2', 'bond'), message('3', 'repair')]
  expect(oncePerRecord(messages).map(({ msg_id }) => msg_id)).toEqual(['1', '3'])
})
