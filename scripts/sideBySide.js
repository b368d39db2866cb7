// Runs the given commands at the same time, and fails when one of them does. It tells how each went, and what the failed
// ones have said. Ctrl-C reaches them all by itself.
import { spawn } from 'node:child_process'

const env = { ...process.env, ...(process.stdout.isTTY && { FORCE_COLOR: '1' }) }

for (const command of process.argv.slice(2)) {
  const begin = Date.now()
  const child = spawn(command, { shell: true, stdio: ['ignore', 'pipe', 'pipe'], env })
  let output = ''
  for (const stream of [child.stdout, child.stderr])
    stream.setEncoding('utf8').on('data', (/** @type {string} */ text) => (output += text))

  child.on('close', (status) => {
    const seconds = Math.round((Date.now() - begin) / 1000)
    console.log(`${status === 0 ? '✓' : '✗'} ${command} (${seconds} s)`)
    if (status === 0) return
    console.log(`\n${output}`)
    process.exitCode = 1
  })
}
