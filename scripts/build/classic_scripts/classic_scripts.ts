import { fileURLToPath } from 'node:url'
import { build, type Plugin } from 'vite'
import { nameScripts } from './name_scripts.ts'
import { rewriteFiles } from './rewrite_files.ts'

interface Options {
  /** Modules that only some starts need. Each key is the `rel` of the page's links to the files of that module. */
  starts: Readonly<Record<string, string>>
  /** Modules that are loaded soon after the first screen has appeared. */
  readAhead: readonly string[]
}

/**
 * Writes the modules of the build as classic scripts, because browsers cache the compiled code of scripts, but compile
 * modules again at each start.
 */
export function classicScripts({ starts, readAhead }: Options): Plugin {
  let loader = ''
  return {
    name: 'classic-scripts',
    apply: 'build',
    enforce: 'post',
    config: () => ({
      build: {
        // Keeps the files from listing others for the browser to preload, because the names of these change later.
        modulePreload: false,
        // Exports keep their names. With shortened ones, an additional function could change all files.
        rolldownOptions: {
          output: {
            minifyInternalExports: false,
            entryFileNames: 'assets/[name].js',
            chunkFileNames: 'assets/[name].js',
          },
        },
      },
    }),
    async buildStart() {
      loader = await buildLoader()
    },
    generateBundle: {
      order: 'post',
      async handler({ dir = '' }, bundle) {
        const modules = Object.values(bundle).filter((file) => file.type === 'chunk')
        const { scripts, maps } = await rewriteFiles(modules, {
          dir,
          loader,
          frequent: [...Object.values(starts), ...readAhead],
        })
        for (const { fileName, sourcemapFileName } of modules) {
          delete bundle[fileName]
          if (sourcemapFileName) delete bundle[sourcemapFileName]
        }
        const addresses: Record<string, string> = {}
        for (const { fileName: name, code } of scripts) {
          addresses[`./${name}`] =
            `/${this.getFileName(this.emitFile({ type: 'asset', name, source: code }))}`
        }
        for (const { fileName, source } of maps) {
          this.emitFile({ type: 'asset', fileName: `assets/${fileName}`, source })
        }
        for (const file of Object.values(bundle)) {
          if (file.type !== 'asset' || !file.fileName.endsWith('.html')) continue
          file.source = nameScripts(String(file.source), scripts, starts, addresses)
        }
      },
    },
  }
}

async function buildLoader(): Promise<string> {
  const entry = fileURLToPath(new URL('./load_modules.ts', import.meta.url))
  const built = await build({
    configFile: false,
    logLevel: 'warn',
    build: { write: false, lib: { entry, formats: ['iife'], name: 'loadModules' } },
  })
  const [file] = [built].flat().flatMap((result) => ('output' in result ? result.output : []))
  if (file?.type !== 'chunk') throw new Error('The loader was not built')
  return file.code
}
