// Runs a form's script in a JavaScript interpreter that is compiled to WebAssembly. It can reach nothing but the mirror.
import variant from '@jitl/quickjs-wasmfile-release-sync'
import { newQuickJSWASMModuleFromVariant, newVariant } from 'quickjs-emscripten-core'
import type { QuickJSHandle, VmCallResult } from 'quickjs-emscripten-core'
import { isObject, parseJson } from '@/lib/checks'
import { createMirrorTree, type Question } from './mirrorTree'
import type { Call, RealmState, Reply, Task } from './protocol'
import realmSource from './realm.js?raw'

/** For the script's own work. The page stays usable meanwhile. */
const TIME_LIMIT = 3000
const STACK_SIZE = 200_000
/** In pages of 64 KB. The interpreter's own memory limit does next to nothing. */
const MEMORY = { initial: 256, maximum: 1024 }
/** A memory never shrinks, so one that has grown this far is not used again. */
const SPENT_BYTES = MEMORY.maximum * 65536 * 0.75

const localText: Question = (method, number, format) => {
  const [locale, options] = parseJson(format) as [string | null, object | null]
  const [type, name = ''] = method.split(' ')
  const args = [locale ?? 'zh-CN', options ?? undefined] as const
  if (type === 'Number') return Number(number).toLocaleString(...args)
  const date = new Date(Number(number))
  if (name === 'toLocaleDateString') return date.toLocaleDateString(...args)
  return name === 'toLocaleTimeString' ? date.toLocaleTimeString(...args) : date.toLocaleString(...args)
}

/** The script may have tampered with whatever made this text. */
function readState(text: string, begunAt: number): RealmState {
  const state = parseJson(text)
  const { heard, nextTimer, isUnfinished } = isObject(state) ? state : {}
  return {
    heard: ['input', 'change', 'focus', 'blur'].filter(
      (type) => Array.isArray(heard) && heard.includes(type),
    ),
    nextTimer: typeof nextTimer === 'number' ? nextTimer - begunAt : undefined,
    isUnfinished: isUnfinished === true,
  }
}

/** Gives the function that answers the page's calls. It calls `begin` when the script's own work starts. */
export async function createInterpreter(wasmBinary: ArrayBuffer) {
  const wasmMemory = new WebAssembly.Memory(MEMORY)
  const quickJs = await newQuickJSWASMModuleFromVariant(newVariant(variant, { wasmBinary, wasmMemory }))
  const tree = createMirrorTree()
  const questions = new Map(Object.entries({ ...tree.questions, localText }))
  let deadline = Infinity

  const isOverdue = () => performance.now() > deadline
  const discard = (result: VmCallResult<QuickJSHandle>) => (result.error ?? result.value).dispose()

  function createRealm() {
    const context = quickJs.newContext()
    context.runtime.setMaxStackSize(STACK_SIZE)
    context.runtime.setInterruptHandler(isOverdue)
    const host = context.newFunction('host', (...handles) => {
      const [name = '', key = '', first = '', second = ''] = handles.map((handle) =>
        context.getString(handle),
      )
      return context.newString(JSON.stringify([questions.get(name)?.(key, first, second)]))
    })
    const setUp = context.evalCode(`(${realmSource})`).unwrap()
    const controls = context.callFunction(setUp, context.undefined, host).unwrap()
    for (const handle of [host, setUp]) handle.dispose()
    return { context, controls, isFresh: true }
  }

  /** The first realm is made ahead, while the form is being fetched and drawn. */
  let realm = createRealm()

  function renewRealm(): void {
    if (realm.isFresh) return
    realm.controls.dispose()
    realm.context.dispose()
    tree.forgetMarks()
    realm = createRealm()
  }

  function perform(task: Task): RealmState {
    const { context, controls } = realm
    realm.isFresh = false
    const begunAt = Date.now()
    if (task.kind === 'run') {
      // As a function's body, where a script may also `return`.
      discard(context.evalCode(`(function () {${task.script}\n})()`, 'form.js', { type: 'global' }))
    } else {
      const args = task.kind === 'event' ? [task.type, task.key].map((text) => context.newString(text)) : []
      discard(context.callMethod(controls, task.kind, args))
      for (const handle of args) handle.dispose()
    }
    while (context.runtime.hasPendingJob() && !isOverdue()) context.runtime.executePendingJobs(100).dispose()

    const state = context.callMethod(controls, 'state').unwrap()
    return readState(
      state.consume((handle) => context.getString(handle)),
      begunAt,
    )
  }

  return (call: Call, begin: () => void): Reply => {
    deadline = Infinity
    try {
      tree.patch(call)
      if (call.task.kind === 'run') renewRealm()
      begin()
      deadline = performance.now() + TIME_LIMIT
      const state = perform(call.task)
      if (isOverdue() || wasmMemory.buffer.byteLength > SPENT_BYTES) return 'stopped'
      return { ...tree.takeEffects(), ...state }
    } catch {
      return 'stopped'
    }
  }
}
