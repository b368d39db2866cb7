// For unit tests of forms with scripts: has the interpreter at hand, which a test's network does not give.
import wasm from '@jitl/quickjs-wasmfile-release-sync/wasm?url&inline'
import { vi } from 'vitest'
import { prepareInterpreter } from './startInterpreter'

export async function loadTestEngine(): Promise<void> {
  const file = await fetch(wasm)
  vi.stubGlobal('fetch', () => Promise.resolve(file))
  await prepareInterpreter()
  vi.unstubAllGlobals()
}
