import { nextTick, onScopeDispose, ref } from 'vue'
import type { FormField } from '@/server'
import { onShow, onSuspend, showToast } from '@/shell'
import type { Loadable, LoadState } from '@/widgets'
import type { FormOptions } from './formTypes'
import { keyOf } from './model/cell'
import type { PendingWork } from './pendingWork'
import type { MirroredPage } from './script/mirror'
import { createScriptRunner, type ScriptRunner, type UserEvent } from './script/runner'
import { startInterpreter } from './script/startInterpreter'

const RUN_DELAY = 500

/** What a script sees around the fields. */
export type ScriptPlace = Pick<MirroredPage, 'rootId' | 'aggregate' | 'toast'>

const WHOLE_FORM: ScriptPlace = {
  rootId: 'indexForm',
  toast: { show: (message) => message && showToast(message, { duration: 2000 }) },
}

interface ScriptedForm extends Pick<MirroredPage, 'cells' | 'typedKey'> {
  work: PendingWork
  place?: ScriptPlace
}

/** Says when a form's script runs, and holds the form back until it can. */
export function useFormScript(
  { work, place = WHOLE_FORM, ...form }: ScriptedForm,
  { script: mode = 'runs', formjsFun }: FormOptions,
) {
  const state = ref<LoadState>('ready')
  let text = ''
  let runner: ScriptRunner | undefined

  const run = () => runner?.run()
  function runSoon(): void {
    if (runner) work.later(run, RUN_DELAY, run)
  }

  const runAfterChange = () => mode !== 'runsOnShow' && run()

  /** Tells the page and the script of a change, half a second later. */
  function announce(field: FormField): void {
    work.later(`change ${keyOf(field)}`, RUN_DELAY, () => {
      formjsFun?.(field)
      runAfterChange()
    })
  }

  /** Gives false if the interpreter could not be fetched. */
  async function startRunner(): Promise<boolean> {
    const script = text
    state.value = 'loading'
    // Even if one is ready, the script runs only after the form has taken back what was typed before a reload.
    const interpreter = await startInterpreter()
    // By now, the form may have got other fields, or be closed.
    if (script !== text) return true
    state.value = interpreter ? 'ready' : 'failed'
    if (!interpreter) return false
    runner?.end()
    runner = createScriptRunner(script, interpreter, { ...form, ...place, announce })
    runner.run()
    return true
  }

  /** The form is drawn only when this is ready, so the script hears of all that is typed. */
  const load: Loadable<void> = { state, startOver: () => work.startWithRetry(startRunner) }

  /** Takes the script of the fields that have just been set. */
  function setScript(script = ''): void {
    if (script === text && runner) return runSoon()
    runner?.end()
    runner = undefined
    text = script
    state.value = 'ready'
    if (script && mode !== 'runsInRowEditors') work.startWithRetry(startRunner)
  }

  /** Does at once what was put off, such as the run after a pick. */
  function catchUp(): void {
    work.startWaiting()
    runner?.catchUp()
  }

  /** Ends all work, as a save needs it. Gives false if some of it has failed. */
  async function finishWork(): Promise<boolean> {
    const isWell = await work.finish()
    runner?.catchUp()
    await nextTick()
    return isWell
  }

  onShow((reason) => {
    if (reason !== 'first' && reason !== 'dialog' && mode !== 'runsOnChange') runSoon()
  })
  // The app may be about to end.
  onSuspend(() => {
    catchUp()
    return undefined
  })
  onScopeDispose(() => setScript())

  return {
    load,
    setScript,
    getText: () => text,
    hear: (type: UserEvent, cellKey: string) => runner?.hear(type, cellKey),
    runAfterChange,
    announce,
    catchUp,
    finishWork,
  }
}

export type FormScript = ReturnType<typeof useFormScript>
