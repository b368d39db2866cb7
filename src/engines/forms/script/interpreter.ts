// Runs a form's script in a JavaScript interpreter that is compiled to WebAssembly. A script can reach nothing but the answers that
// it is given.
import variant from '@jitl/quickjs-wasmfile-release-sync'
import wasmUrl from '@jitl/quickjs-wasmfile-release-sync/wasm?url'
import { newQuickJSWASMModuleFromVariant, newVariant } from 'quickjs-emscripten-core'
import type {
  OwnedHeapCharPointer,
  QuickJSHandle,
  QuickJSWASMModule,
  VmCallResult,
} from 'quickjs-emscripten-core'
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

/**
 * Answers what the script asks, by text. The package would make a dozen objects for each question, and a script that reads
 * hundreds of fields would spend most of its time there.
 */
function answerCalls(quickJs: QuickJSWASMModule, reply: (question: string) => string): void {
  const [module, ffi] = [quickJs['module'], quickJs['ffi']]
  module.callbacks.callFunction = (_asyncify, context, _self, _count, args) => {
    const question = ffi.QTS_GetString(context, ffi.QTS_ArgvGetJSValueConstPointer(args, 0))
    const text = reply(module.UTF8ToString(question))
    ffi.QTS_FreeCString(context, question)
    const size = module.lengthBytesUTF8(text) + 1
    const copy = module._malloc(size) as OwnedHeapCharPointer
    module.stringToUTF8(text, copy, size)
    const answer = ffi.QTS_NewString(context, copy)
    module._free(copy)
    return answer
  }
}

/** One form's interpreter, so that no script can use up what another one needs. */
export async function createInterpreter() {
  const bytes = await fetchEngine()
  engine ??= await WebAssembly.compile(await bytes.arrayBuffer())
  const wasmModule = engine
  const wasmMemory = new WebAssembly.Memory(MEMORY)
  const quickJs = await newQuickJSWASMModuleFromVariant(newVariant(variant, { wasmModule, wasmMemory }))
  answerCalls(quickJs, reply)
  let deadline = Infinity
  /** Answers the script that has run last. Until the first run, the realm is as new. */
  let answer: Answer | undefined
  // Made ahead, so that the first run can begin at once.
  let realm = createRealm()

  function isOverdue(): boolean {
    return performance.now() > deadline
  }

  function reply(question: string): string {
    try {
      const [call = '', key = '', first = '', second = ''] = (JSON.parse(question) as unknown[]).map(String)
      return JSON.stringify([answer?.(call, key, first, second)])
    } catch (error) {
      return JSON.stringify([null, String(error)])
    }
  }

  function discard(result: VmCallResult<QuickJSHandle>): void {
    if (result.error) console.warn("A form's script has failed:", realm.context.dump(result.error))
    const handle = result.error ?? result.value
    handle.dispose()
  }

  function createRealm() {
    const context = quickJs.newContext()
    context.runtime.setMaxStackSize(STACK_SIZE)
    context.runtime.setInterruptHandler(isOverdue)
    // `answerCalls` answers it.
    const host = context.newFunction('host', () => undefined)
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
    const { context, controls } = realm
    const args = texts.map((text) => context.newString(text))
    const result = context.callMethod(controls, control, args)
    for (const handle of args) handle.dispose()
    return result
  }

  return {
    /** Begins anew: nothing that the script has done before is left. */
    run: (script: string, answerAnew: Answer) =>
      perform(() => {
        if (answer) {
          realm.controls.dispose()
          realm.context.dispose()
          realm = createRealm()
        }
        answer = answerAnew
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
