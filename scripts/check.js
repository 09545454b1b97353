// Runs all checks that need no running application, in parallel. Only those that fail print details.
import { exec } from 'node:child_process'

const checks = {
  layers: 'node scripts/check_layers.js',
  types: 'tsc --noEmit',
  'types of the service worker': 'tsc --noEmit --project tsconfig.service_worker.json',
  style: 'biome check --error-on-warnings .',
}

await Promise.all(
  Object.entries(checks).map(
    ([name, command]) =>
      new Promise((done) => {
        exec(command, { maxBuffer: Infinity }, (error, stdout, stderr) => {
          console.log(error ? `✗ ${name}\n${stdout}${stderr}` : `✓ ${name}`)
          if (error) process.exitCode = 1
          done()
        })
      }),
  ),
)
