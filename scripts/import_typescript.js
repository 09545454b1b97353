import { resolve } from 'node:path'
import { runnerImport } from 'vite'

const root = resolve(import.meta.dirname, '..')

const nothing = '\0nothing'

/** Style sheets are for browsers. */
const withoutStyles = {
  name: 'without-styles',
  enforce: 'pre',
  resolveId: { filter: { id: /\.css$/ }, handler: () => nothing },
  load: { filter: { id: /^\0nothing$/ }, handler: () => '' },
}

/** What a module exports. Node 20 reads no TypeScript, so it goes through Vite; `env` are the settings of the build. */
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
