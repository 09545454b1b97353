// Runs the measurements in scripts/bench. Each prints how fast something is, compared with a reference.
import { readdirSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { importTypeScript } from './import_typescript.js'

const folder = resolve(import.meta.dirname, 'bench')
const measurements = readdirSync(folder, { withFileTypes: true }).filter((entry) => entry.isFile())
for (const { name } of measurements) {
  const file = join(folder, name)
  await (name.endsWith('.ts') ? importTypeScript(file) : import(file))
}
