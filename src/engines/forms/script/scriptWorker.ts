// The page's end of one interpreter. It is asked one thing at a time.
import { NETWORK_TIMEOUT } from '@/shell'
import type { MirrorNode } from './mirror'
import type { Call, MirrorElement, Readiness, Reply, Task } from './protocol'

/** The interpreter stops a script after a second by itself, unless that is caught inside one built-in function. */
const TIME_LIMIT = 1200

export interface ScriptWorker {
  readiness: Promise<Readiness>
  call(task: Task, mirror: Map<string, MirrorNode>): Promise<Reply>
  end(): void
}

function toElement({ key, tag, attributes, value, text, children = [] }: MirrorNode): MirrorElement {
  return { key, tag, attributes, value, text, children: children.map((child) => child.key) }
}

export function startScriptWorker(): ScriptWorker {
  const worker = new Worker(new URL('./script.worker.ts', import.meta.url), { type: 'module' })
  /** Each element as the worker has it. */
  let sent = new Map<string, string>()
  let giveUp: (() => void) | undefined

  function nextMessage<Message>(patience: number, otherwise: Message): Promise<Message> {
    let timer: ReturnType<typeof setTimeout> | undefined
    return new Promise<Message>((resolve) => {
      giveUp = () => resolve(otherwise)
      worker.onmessage = ({ data }: MessageEvent<Message>) => resolve(data)
      worker.onerror = giveUp
      timer = setTimeout(giveUp, patience)
    }).finally(() => clearTimeout(timer))
  }

  function call(task: Task, mirror: Map<string, MirrorNode>): Promise<Reply> {
    const elements = [...mirror.values()].map(toElement)
    const texts = new Map(elements.map((element) => [element.key, JSON.stringify(element)]))
    const changed = elements.filter(({ key }) => texts.get(key) !== sent.get(key))
    const removed = [...sent.keys()].filter((key) => !texts.has(key))
    sent = texts
    worker.postMessage({ task, changed, removed } satisfies Call)
    return nextMessage<Reply>(TIME_LIMIT, 'stopped')
  }

  function end(): void {
    worker.terminate()
    giveUp?.()
  }

  return { readiness: nextMessage<Readiness>(NETWORK_TIMEOUT, 'unreachable'), call, end }
}
