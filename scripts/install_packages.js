// Runs before most npm scripts, and takes no time if the packages are installed.
// Uses only Node itself, because nothing may be installed yet.
import { execSync } from 'node:child_process'
import { readFileSync } from 'node:fs'

const [major, minor] = process.versions.node.split('.').map(Number)
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`This needs Node 20.19 or newer; here is ${process.versions.node}.`)
  process.exit(1)
}

// Hides warnings. They are about packages that only run in browsers, and nobody here can do anything about them.
const install = 'npm ci --no-audit --no-fund --loglevel=error'
if (!isComplete()) execSync(install, { stdio: ['ignore', 'inherit', 'inherit'] })

/** Whether every package is installed in the required version, according to npm's own record. */
function isComplete() {
  const wanted = packagesOf('package-lock.json')
  try {
    const installed = packagesOf('node_modules/.package-lock.json')
    return Object.entries(wanted).every(
      // Optional packages may be missing, because most of them are for one system only.
      ([path, { version, optional }]) => path === '' || optional || installed[path]?.version === version,
    )
  } catch {
    return false
  }
}

function packagesOf(file) {
  return JSON.parse(readFileSync(file, 'utf8')).packages
}
