import { createHash } from 'node:crypto'
import { readdir, readFile } from 'node:fs/promises'
import { join, relative, sep } from 'node:path'
import { fileURLToPath } from 'node:url'
import { build, type Plugin, type ResolvedConfig } from 'vite'

const entry = fileURLToPath(new URL('../../src/service_worker.ts', import.meta.url))
const fileName = 'service_worker.js'
/** The decoder of photos that few phones take is larger than all the rest: it comes when it is needed. */
const unstored = /\.map$|^decode_heic/

/** Adds the service worker to the build, with the list of all files that the build consists of. */
export function serviceWorker(): Plugin {
  let config: ResolvedConfig
  return {
    name: 'service-worker',
    apply: 'build',
    configResolved(resolved) {
      config = resolved
    },
    async writeBundle({ dir = config.build.outDir }) {
      const { mode, envDir, envPrefix, resolve } = config
      await build({
        mode,
        envDir,
        envPrefix,
        resolve: { alias: resolve.alias },
        configFile: false,
        publicDir: false,
        logLevel: 'warn',
        define: { APPLICATION_FILES: JSON.stringify(await listFiles(dir)) },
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

/** The path of each file with the digest of its content, as the browser checks it. */
async function listFiles(folder: string): Promise<Record<string, string>> {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true })
  const files = entries
    .filter((entry) => entry.isFile() && entry.name !== fileName && !unstored.test(entry.name))
    .map((entry) => join(entry.parentPath, entry.name))
    .sort()
  return Object.fromEntries(
    await Promise.all(
      files.map(async (file) => {
        const digest = createHash('sha256')
          .update(await readFile(file))
          .digest('base64')
        // Web servers answer with the start page under its folder's path, some of them only there.
        const path = `/${relative(folder, file).split(sep).join('/')}`.replace(/\/index\.html$/, '/')
        return [path, `sha256-${digest}`]
      }),
    ),
  )
}
