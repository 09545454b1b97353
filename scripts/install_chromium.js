// Tests and screenshots need a browser. On Debian and similar systems, root gets it from the system's packages.
import { execSync } from 'node:child_process'
import { findChromium } from './chromium.js'

if (!findChromium()) {
  const canInstall = process.getuid?.() === 0 && succeeds('apt-get --version')
  if (canInstall) {
    console.log('Installing Chromium for the tests …')
    succeeds('apt-get update -qq')
    succeeds('apt-get install -y -qq --no-install-recommends chromium')
  }
  if (!findChromium()) {
    console.error(
      'Chromium is missing. Install it (on Debian: sudo apt-get install chromium), or set CHROMIUM to the path of a Chromium or Chrome.',
    )
    process.exit(1)
  }
}

function succeeds(command) {
  try {
    execSync(command, {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    })
    return true
  } catch {
    return false
  }
}
