// Runs before every npm script that needs packages, and takes no time when they are there.
// Nothing is installed yet, so it uses Node alone.
import { execSync } from 'node:child_process'
import { readFileSync } from 'node:fs'

const [major, minor] = process.versions.node.split('.').map(Number)
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`This needs Node 20.19 or newer; here is ${process.versions.node}.`)
  process.exit(1)
}

// Its warnings are about packages that only browsers run, and nobody here can do anything about them.
const install = 'npm ci --no-audit --no-fund --loglevel=error'
if (!isComplete()) execSync(install, { stdio: ['ignore', 'inherit', 'inherit'] })

/** Whether npm's own record of what it installed has every package in the version asked for. */
function isComplete() {
  const wanted = packagesOf('package-lock.json')
  try {
    const installed = packagesOf('node_modules/.package-lock.json')
    return Object.entries(wanted).every(
      // Optional packages are for one system each.
      ([path, { version, optional }]) => path === '' || optional || installed[path]?.version === version,
    )
  } catch {
    return false
  }
}

function packagesOf(file) {
  return JSON.parse(readFileSync(file, 'utf8')).packages
}
