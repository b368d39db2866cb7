// The message server. Whoever writes to a user does so through `post.ts`.
import type { MsgMethod, MsgRecord, SocketFrame, SysMsgRecord } from '@/server/types'
import type { Area } from '../../call.ts'
import { messageAnswers } from './messages.ts'
import { seedMessages } from './seed.ts'

export interface OpenSocket {
  userId: string
  token: string
  send(frame: SocketFrame): void
  /** Breaks the connection, as a bad network does. */
  cut(): void
}

declare module '../../world.ts' {
  interface World {
    /** The last one sent first. */
    messages: { userId: string; method: MsgMethod; record: MsgRecord }[]
    systemMessages: { userId: string; record: SysMsgRecord; isRead: boolean }[]
    sockets: Set<OpenSocket>
  }
}

export const messages = {
  world: () => ({ messages: [], systemMessages: [], sockets: new Set() }),
  seed: seedMessages,
  answers: { ms: messageAnswers },
} satisfies Area
