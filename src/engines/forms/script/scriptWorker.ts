// The page's end of one interpreter, which is asked one thing at a time.
import { NETWORK_TIMEOUT } from '@/shell'
import type { Mirror, MirrorNode } from './mirror'
import type { Call, MirrorElement, Readiness, Reply, Task } from './protocol'

/** The interpreter stops a script after 3 seconds by itself, unless the script is stuck inside one built-in function. */
const TIME_LIMIT = 3500

export interface ScriptWorker {
  readiness: Promise<Readiness>
  call(task: Task, mirror: Mirror): Promise<Reply>
  /** Lets the next call send this element again: the script has written into it in vain. */
  tellAgain(key: string): void
  end(): void
}

function toElement({ key, tag, attributes, value, text, children = [] }: MirrorNode): MirrorElement {
  return { key, tag, attributes, value, text, children: children.map((child) => child.key) }
}

export function startScriptWorker(): ScriptWorker {
  const worker = new Worker(new URL('./script.worker.ts', import.meta.url), { type: 'module' })
  /** The mirror as the worker has it. */
  let sent = new Map<string, MirrorNode | undefined>()
  let giveUp: (() => void) | undefined

  /** The short time limit begins only with the script's own work. */
  function nextAnswer<Answer>(otherwise: Answer): Promise<Answer> {
    let timer: ReturnType<typeof setTimeout> | undefined
    return new Promise<Answer>((resolve) => {
      const stop = () => resolve(otherwise)
      function wait(patience: number) {
        clearTimeout(timer)
        timer = setTimeout(stop, patience)
      }
      worker.onmessage = ({ data }: MessageEvent<Answer | 'begun'>) =>
        data === 'begun' ? wait(TIME_LIMIT) : resolve(data)
      worker.onerror = giveUp = stop
      wait(NETWORK_TIMEOUT)
    }).finally(() => clearTimeout(timer))
  }

  function call(task: Task, mirror: Mirror): Promise<Reply> {
    const changed = [...mirror.values()].filter((node) => sent.get(node.key) !== node).map(toElement)
    const removed = [...sent.keys()].filter((key) => !mirror.has(key))
    sent = new Map(mirror)
    worker.postMessage({ task, changed, removed } satisfies Call)
    return nextAnswer<Reply>('stopped')
  }

  const tellAgain = (key: string) => void sent.set(key, undefined)

  function end(): void {
    worker.terminate()
    giveUp?.()
  }

  return { readiness: nextAnswer<Readiness>('unreachable'), call, tellAgain, end }
}
