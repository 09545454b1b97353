import { dirname, join, resolve } from 'node:path'
import MagicString from 'magic-string'
import { rollup } from 'rollup'
import { minify, type Rollup } from 'vite'
import { joinFiles } from './join_files.ts'

export interface Script {
  /** The name in the imports of other scripts. It has no digest, because that would change these scripts, too. */
  readonly fileName: string
  readonly code: string
  readonly imports: readonly string[]
  readonly dynamicImports: readonly string[]
  /** The paths of the built files that the script consists of, and of their source modules. */
  readonly sources: readonly string[]
}

/** Something that many starts need counts as much as this many other pages. */
const usesOfFrequent = 50

/**
 * Bundles the files of the build again, into fewer ones with the format `system`, which the first bundler cannot write.
 * Keeps their source maps. `dir` is the folder of the files; `frequent` are modules that many starts need.
 */
export async function rewriteFiles(
  built: readonly Rollup.OutputChunk[],
  { dir, loader, frequent }: { dir: string; loader: string; frequent: readonly string[] },
) {
  // The keys are the paths that the files will have, because their source maps are relative to these.
  const files = new Map(built.map((file) => [join(dir, file.fileName), file]))
  const isFrequent = ({ isEntry, moduleIds }: Rollup.OutputChunk) =>
    isEntry || moduleIds.some((id) => frequent.some((module) => id.endsWith(module)))
  const groups = joinFiles(
    [...files].map(([name, file]) => ({
      name,
      size: file.code.length,
      imports: file.imports.map((imported) => join(dir, imported)),
      uses: isFrequent(file) ? usesOfFrequent : file.isDynamicEntry ? 1 : 0,
    })),
  )
  const bundle = await rollup({
    input: [...files].filter(([, file]) => file.isEntry || file.isDynamicEntry).map(([name]) => name),
    treeshake: false,
    preserveEntrySignatures: 'allow-extension',
    plugins: [
      {
        // Shortens names in each file separately. Otherwise the names of imports would change with the imported file.
        name: 'own-names',
        renderChunk: (code, { fileName }) => minify(fileName, code, { compress: false, sourcemap: true }),
      },
      {
        name: 'built-files',
        resolveId: (file, importer = '') => resolve(dirname(importer), file),
        load(file) {
          const { code, map } = files.get(file) ?? this.error(`${file} is not in the bundle`)
          return { code, map }
        },
        renderChunk(code, { moduleIds }) {
          const text = new MagicString(code)
          // Browsers read a script faster, and store it in half the space, if it contains only ASCII characters.
          text.replace(/[^\0-\x7f]/g, (letter) => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`)
          // The loader belongs to the entry, because that is the first file that the page runs.
          if (moduleIds.some((id) => files.get(id)?.isEntry)) text.prepend(loader)
          return { code: text.toString(), map: text.generateMap({ hires: 'boundary' }) }
        },
      },
    ],
  })
  const nameFile = (leader: string | null) => `${files.get(leader ?? '')?.name}.js`
  const { output } = await bundle.generate({
    format: 'system',
    compact: true,
    minifyInternalExports: false,
    sourcemap: built.some(({ map }) => map !== null),
    dir: join(dir, 'assets'),
    manualChunks: (file) => groups.get(file),
    entryFileNames: ({ facadeModuleId }) => nameFile(facadeModuleId),
    chunkFileNames: ({ name }) => nameFile(name),
  })
  return {
    scripts: output
      .filter((file) => file.type === 'chunk')
      .map(
        (file): Script => ({
          ...file,
          sources: file.moduleIds.flatMap((id) => [id, ...(files.get(id)?.moduleIds ?? [])]),
        }),
      ),
    maps: output.filter((file) => file.type === 'asset'),
  }
}
