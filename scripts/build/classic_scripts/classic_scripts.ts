import { fileURLToPath } from 'node:url'
import { rollup } from 'rollup'
import { build, type Plugin, type Rollup } from 'vite'

const firstScript = 'first_script.js'

/**
 * Writes the build's modules as classic scripts. Browsers keep the compiled code of those, and compile modules anew
 * at each start.
 */
export function classicScripts(): Plugin {
  return {
    name: 'classic-scripts',
    apply: 'build',
    enforce: 'post',
    async buildStart() {
      this.emitFile({ type: 'asset', name: firstScript, source: await buildFirstScript() })
    },
    // A file gets its name before it is rewritten.
    augmentChunkHash: () => 'classic script',
    generateBundle: {
      order: 'post',
      async handler(_, bundle) {
        for (const rewritten of await rewrite(
          Object.values(bundle).filter((file) => file.type === 'chunk'),
        )) {
          const file = bundle[rewritten.fileName]
          if (rewritten.type === 'chunk' && file?.type === 'chunk')
            file.code = withScriptLinks(rewritten.code)
          else if (rewritten.type === 'asset' && file?.type === 'asset') file.source = rewritten.source
          else this.error(`${rewritten.fileName} is new`)
        }
      },
    },
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle = {} }) {
        const first = Object.values(bundle).find(
          (file) => file.type === 'asset' && file.names.includes(firstScript),
        )
        const tags = `<script defer src="/${first?.fileName}"></script>\n    <script defer`
        return (
          html
            .replace('<script type="module"', tags)
            // As scripts they are not only fetched but compiled while the entry runs.
            .replaceAll(/<link rel="modulepreload"(.*?)href=(.*?)>/g, '<script defer$1src=$2></script>')
        )
      },
    },
  }
}

async function buildFirstScript(): Promise<string> {
  const entry = fileURLToPath(new URL(`./${firstScript.replace('.js', '.ts')}`, import.meta.url))
  const built = await build({
    configFile: false,
    logLevel: 'warn',
    build: { write: false, lib: { entry, formats: ['iife'], name: 'firstScript' } },
  })
  const [file] = [built].flat().flatMap((result) => ('output' in result ? result.output : []))
  if (file?.type !== 'chunk') throw new Error('The first script was not built')
  return file.code
}

/** Files are asked for early in the way in which they are used. */
const withScriptLinks = (code: string) => code.replaceAll('`modulepreload`', '`preload`')

/** The same files with their source maps, in the format `system`, which the first bundler does not write. */
async function rewrite(chunks: readonly Rollup.OutputChunk[]) {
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
