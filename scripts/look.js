// Saves pictures of screens, in both languages and brightnesses: `npm run look -- NAME…`. The work is done in
// tests/looks/look.ts; this file only brings it through Vite, as Node 20 reads no TypeScript.
import { resolve } from 'node:path'
import { runnerImport } from 'vite'

const root = resolve(import.meta.dirname, '..')
const { module } = await runnerImport(resolve(root, 'tests/looks/look.ts'), {
  root,
  configFile: false,
  logLevel: 'warn',
  resolve: { alias: { '@': resolve(root, 'src') } },
})
process.exitCode = await module.look(process.argv.slice(2))
