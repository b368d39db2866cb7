// Runs a form's script in a JavaScript interpreter that is compiled to WebAssembly. A script can reach nothing but the answers that
// it is given.
import variant from '@jitl/quickjs-wasmfile-release-sync'
import wasmUrl from '@jitl/quickjs-wasmfile-release-sync/wasm?url'
import { newQuickJSWASMModuleFromVariant, newVariant } from 'quickjs-emscripten-core'
import type { QuickJSHandle, VmCallResult } from 'quickjs-emscripten-core'
import { parseJson } from '@/lib/checks'
import type { Answer } from './domCalls'
import realmSource from './realm.js?raw'

/** In ms, for one run, event or timer. The page stands still meanwhile. */
const TIME_LIMIT = 3000
const STACK_SIZE = 200_000
/** In pages of 64 KB. The interpreter's own memory limit does next to nothing. */
const MEMORY = { initial: 256, maximum: 1024 }
/** A memory never shrinks, so a script that has come this far is stopped. */
const SPENT_BYTES = MEMORY.maximum * 65536 * 0.75

/** The timers that a script has set. */
export interface ScriptTimers {
  /** When the next timer is due, as `Date.now()` tells the time. */
  nextTimer?: number
  /** A timeout of under a second is waiting: the script has not finished yet. */
  hasShortTimeout?: boolean
}

let file: Promise<Blob> | undefined
let engine: WebAssembly.Module | undefined

async function fetchFile(): Promise<Blob> {
  const response = await fetch(wasmUrl)
  if (!response.ok) throw new Error(`The interpreter was answered with ${response.status}`)
  return response.blob()
}

/** Fetches the interpreter once for the whole app, and again only if it was lost on the way. */
export function fetchEngine(): Promise<Blob> {
  file ??= fetchFile().catch((error: unknown) => {
    file = undefined
    throw error
  })
  return file
}

/** The script may have tampered with whatever made this text. */
function readTimers(state: string): ScriptTimers {
  const { nextTimer, hasShortTimeout } = Object(parseJson(state)) as Record<string, unknown>
  return {
    nextTimer: typeof nextTimer === 'number' ? nextTimer : undefined,
    hasShortTimeout: hasShortTimeout === true,
  }
}

/** Each form gets an interpreter of its own, so that no script can use up what another one needs. */
export async function createInterpreter() {
  const bytes = await fetchEngine()
  engine ??= await WebAssembly.compile(await bytes.arrayBuffer())
  const wasmModule = engine
  const wasmMemory = new WebAssembly.Memory(MEMORY)
  const quickJs = await newQuickJSWASMModuleFromVariant(newVariant(variant, { wasmModule, wasmMemory }))
  let deadline = Infinity
  let realm: ReturnType<typeof createRealm> | undefined

  const isOverdue = () => performance.now() > deadline

  function discard(result: VmCallResult<QuickJSHandle>): void {
    if (result.error) console.warn("A form's script has failed:", realm?.context.dump(result.error))
    const handle = result.error ?? result.value
    handle.dispose()
  }

  function createRealm(answer: Answer) {
    const context = quickJs.newContext()
    context.runtime.setMaxStackSize(STACK_SIZE)
    context.runtime.setInterruptHandler(isOverdue)
    const host = context.newFunction('host', (...handles) => {
      const [call = '', key = '', first = '', second = ''] = handles.map((handle) =>
        context.getString(handle),
      )
      return context.newString(JSON.stringify([answer(call, key, first, second)]))
    })
    const setUp = context.evalCode(`(${realmSource})`).unwrap()
    const controls = context.callFunction(setUp, context.undefined, host).unwrap()
    for (const handle of [host, setUp]) handle.dispose()
    return { context, controls }
  }

  /** Lets the script work. Gives nothing if it had to be stopped. Then the interpreter must not be used again. */
  function perform(work: () => VmCallResult<QuickJSHandle>): ScriptTimers | undefined {
    deadline = performance.now() + TIME_LIMIT
    try {
      discard(work())
      if (!realm) return undefined
      const { context, controls } = realm
      while (context.runtime.hasPendingJob() && !isOverdue())
        context.runtime.executePendingJobs(100).dispose()
      if (isOverdue() || wasmMemory.buffer.byteLength > SPENT_BYTES) return undefined
      const state = context.callMethod(controls, 'state').unwrap()
      return readTimers(state.consume((handle) => context.getString(handle)))
    } catch {
      return undefined
    }
  }

  function tell(control: string, ...texts: string[]): VmCallResult<QuickJSHandle> {
    if (!realm) throw new Error('No script has run here')
    const { context, controls } = realm
    const args = texts.map((text) => context.newString(text))
    const result = context.callMethod(controls, control, args)
    for (const handle of args) handle.dispose()
    return result
  }

  return {
    /** Begins anew: nothing that the script has done before is left. */
    run: (script: string, answer: Answer) =>
      perform(() => {
        realm?.controls.dispose()
        realm?.context.dispose()
        realm = createRealm(answer)
        // As a function's body, where a script may also `return`.
        return realm.context.evalCode(`(function () {${script}\n})()`, 'form.js', { type: 'global' })
      }),

    /** Tells the listeners of what the user did in the element with this key. */
    hear: (type: string, key: string) => perform(() => tell('event', type, key)),

    /** Runs the timer that is due next, and all that are overdue. */
    tick: () => perform(() => tell('tick')),
  }
}

export type Interpreter = Awaited<ReturnType<typeof createInterpreter>>
