import wasmUrl from '@jitl/quickjs-wasmfile-release-sync/wasm?url'
import { createInterpreter } from './interpreter'
import type { Call, Readiness } from './protocol'

async function fetchInterpreter(): Promise<ArrayBuffer | undefined> {
  const response = await fetch(wasmUrl)
  return response.ok ? response.arrayBuffer() : undefined
}

async function start(): Promise<Readiness> {
  const binary = await fetchInterpreter().catch(() => undefined)
  if (!binary) return 'unreachable'
  const answer = await createInterpreter(binary).catch(() => undefined)
  if (!answer) return 'unusable'
  self.onmessage = ({ data }: MessageEvent<Call>) =>
    self.postMessage(answer(data, () => self.postMessage('begun')))
  return 'ready'
}

void start().then((readiness) => self.postMessage(readiness))
