import { fileURLToPath } from 'node:url'
import { build, type Plugin } from 'vite'
import { nameScripts } from './name_scripts.ts'
import { rewriteFiles } from './rewrite_files.ts'

interface Options {
  /** The modules that only some starts need, by the names that `nameScripts` gives them in the page. */
  starts: Readonly<Record<string, string>>
  /** Those that follow once the first screen stands. */
  readAhead: readonly string[]
}

/**
 * Writes the build's modules as classic scripts. Browsers keep the compiled code of those, and compile modules anew
 * at each start.
 */
export function classicScripts({ starts, readAhead }: Options): Plugin {
  let loader = ''
  return {
    name: 'classic-scripts',
    apply: 'build',
    enforce: 'post',
    config: () => ({
      build: {
        // Each file would list what the browser should fetch with the next ones, by names that do not last.
        modulePreload: false,
        // What files share keeps its name. Else one function more would change them all.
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
