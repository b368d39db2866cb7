// Makes sure that there is a Chromium to test with, or says how to get one.
import { spawnSync } from 'node:child_process'
import { findChromium } from './findChromium.js'

const asRoot = process.getuid?.() === 0 ? '' : 'sudo -n '
const DEBIAN_PACKAGES = 'chromium fonts-noto-cjk'
const WAYS_TO_INSTALL = [
  'npx playwright install --no-shell chromium',
  `${asRoot}apt-get update && ${asRoot}env DEBIAN_FRONTEND=noninteractive apt-get install -y ${DEBIAN_PACKAGES}`,
]

if (process.env.CHROMIUM_PATH && !findChromium()) {
  console.error(
    `CHROMIUM_PATH names ${process.env.CHROMIUM_PATH}, which does not exist. Correct or unset it.`,
  )
  process.exit(1)
}

for (const command of WAYS_TO_INSTALL) {
  if (findChromium()) break
  console.log(`No Chromium found. Trying: ${command}`)
  spawnSync(command, { stdio: 'inherit', shell: true, timeout: 15 * 60_000 })
}

if (!findChromium()) {
  console.error(`
No Chromium was found, and none could be installed. Do one of these, then run the command again:
  - Debian:     sudo apt-get install ${DEBIAN_PACKAGES}
  - elsewhere:  npx playwright install chromium
  - or name a Chrome or Chromium that you have:  CHROMIUM_PATH=/path/to/chrome npm test`)
  process.exit(1)
}
