import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import MagicString from 'magic-string'
import { rollup, VERSION } from 'rollup'
import { build, type Plugin, type Rollup } from 'vite'

/** How it is done, by which the files are named as well. */
const rewriting = readFileSync(new URL('./classic_scripts.ts', import.meta.url), 'utf8')

/**
 * Writes the build's modules as classic scripts. Browsers keep the compiled code of those, and compile modules anew
 * at each start.
 */
export function classicScripts(): Plugin {
  let loader = ''
  return {
    name: 'classic-scripts',
    apply: 'build',
    enforce: 'post',
    async buildStart() {
      loader = await buildLoader()
    },
    // A file gets its name before it is rewritten, and phones never load the same name again.
    augmentChunkHash: () => `${loader} ${rewriting} ${VERSION}`,
    generateBundle: {
      order: 'post',
      async handler(_, bundle) {
        const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
        for (const rewritten of await rewrite(chunks, loader)) {
          const file = bundle[rewritten.fileName]
          if (rewritten.type === 'chunk' && file?.type === 'chunk') file.code = rewritten.code
          else if (rewritten.type === 'asset' && file?.type === 'asset') file.source = rewritten.source
          else this.error(`${rewritten.fileName} is new`)
        }
      },
    },
    transformIndexHtml: {
      order: 'post',
      handler: (html) =>
        html
          .replace('<script type="module"', '<script defer')
          // As scripts they are not only fetched but compiled while the entry runs.
          .replaceAll(/<link rel="modulepreload"(.*?)href=(.*?)>/g, '<script defer$1src=$2></script>'),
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

/** The same files with their source maps, in the format `system`, which the first bundler does not write. */
async function rewrite(chunks: readonly Rollup.OutputChunk[], loader: string) {
  const files = new Map(chunks.map((chunk) => [`/${chunk.fileName}`, chunk]))
  const bundle = await rollup({
    input: [...files.keys()],
    treeshake: false,
    plugins: [
      {
        name: 'bundle',
        resolveId: (file, importer) => new URL(file, `file://${importer ?? ''}`).pathname,
        load(file) {
          const { code, map } = files.get(file) ?? this.error(`${file} is not in the bundle`)
          return { code, map }
        },
        renderChunk(code, { fileName }) {
          const text = new MagicString(code)
          // Files are asked for early in the way in which they are used.
          text.replaceAll('`modulepreload`', '`preload`')
          // Browsers read text of one byte for each letter faster, and keep it in half the room.
          text.replace(/[^\0-\x7f]/g, (letter) => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`)
          // The page runs the entry before all others.
          if (files.get(`/${fileName}`)?.isEntry) text.prepend(loader)
          return { code: text.toString(), map: text.generateMap({ hires: 'boundary' }) }
        },
      },
    ],
  })
  const { output } = await bundle.generate({
    format: 'system',
    compact: true,
    sourcemap: chunks.some(({ map }) => map !== null),
    hoistTransitiveImports: false,
    entryFileNames: ({ facadeModuleId }) => facadeModuleId?.slice(1) ?? '[name]',
  })
  return output
}
