import { createHash } from 'node:crypto'
import { readdir, readFile } from 'node:fs/promises'
import { join, relative, sep } from 'node:path'
import { fileURLToPath } from 'node:url'
import { build, type Plugin, type ResolvedConfig } from 'vite'

const entry = fileURLToPath(new URL('../../src/service_worker.ts', import.meta.url))
const fileName = 'service_worker.js'

/**
 * Adds the service worker to the build, with a list of all other files except the source maps. Phones store these files
 * when they get the version, but the rare ones only when they are first used.
 */
export function serviceWorker({ rare }: { rare?: RegExp } = {}): Plugin {
  let config: ResolvedConfig
  return {
    name: 'service-worker',
    apply: 'build',
    configResolved(resolved) {
      config = resolved
    },
    async writeBundle({ dir = config.build.outDir }) {
      const { mode, envDir, envPrefix, resolve } = config
      const digests = await listFiles(dir)
      await build({
        mode,
        envDir,
        envPrefix,
        resolve: { alias: resolve.alias },
        configFile: false,
        publicDir: false,
        logLevel: 'warn',
        define: {
          APPLICATION_FILES: JSON.stringify(digests),
          RARE_FILES: JSON.stringify(Object.keys(digests).filter((path) => rare?.test(path))),
        },
        build: {
          outDir: dir,
          emptyOutDir: false,
          reportCompressedSize: false,
          lib: { entry, formats: ['es'], fileName: () => fileName },
        },
      })
    },
  }
}

/** Returns each file's path with the digest of its content, in the form that browsers check. Small files come first. */
async function listFiles(folder: string): Promise<Record<string, string>> {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true })
  const names = entries
    .filter((entry) => entry.isFile() && entry.name !== fileName && !entry.name.endsWith('.map'))
    .map((entry) => join(entry.parentPath, entry.name))
    .sort()
  const files = await Promise.all(
    names.map(async (name) => {
      const content = await readFile(name)
      const digest = createHash('sha256').update(content).digest('base64')
      // Web servers return `index.html` under the path of its folder, and some of them only there.
      const path = `/${relative(folder, name).split(sep).join('/')}`.replace(/\/index\.html$/, '/')
      return { path, digest: `sha256-${digest}`, size: content.length }
    }),
  )
  files.sort((one, other) => one.size - other.size)
  return Object.fromEntries(files.map(({ path, digest }) => [path, digest]))
}
