import { resolve } from 'node:path'
import { runnerImport } from 'vite'

const root = resolve(import.meta.dirname, '..')

const nothing = '\0nothing'

/** Replaces style sheets with empty modules, because only browsers can use them. */
const withoutStyles = {
  name: 'without-styles',
  enforce: 'pre',
  resolveId: { filter: { id: /\.css$/ }, handler: () => nothing },
  load: { filter: { id: /^\0nothing$/ }, handler: () => '' },
}

/** Returns a module's exports. Node 20 cannot run TypeScript, so Vite does it. `env` becomes `import.meta.env`. */
export async function importTypeScript(file, { env = {} } = {}) {
  const { module } = await runnerImport(resolve(root, file), {
    root,
    configFile: false,
    logLevel: 'warn',
    define: { 'import.meta.env': JSON.stringify(env) },
    plugins: [withoutStyles],
    resolve: { alias: { '@': resolve(root, 'src') } },
  })
  return module
}
