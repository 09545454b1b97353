import { dirname, join, resolve } from 'node:path'
import MagicString from 'magic-string'
import { rollup } from 'rollup'
import { minify, type Rollup } from 'vite'
import { joinFiles } from './join_files.ts'

export interface Script {
  /** As the others call it: without a digest, which would change theirs too. */
  readonly fileName: string
  readonly code: string
  readonly imports: readonly string[]
  readonly dynamicImports: readonly string[]
  /** The paths of the built files that it consists of, and of what those are made from. */
  readonly sources: readonly string[]
}

/** How much more often something is needed that comes with nearly every start than one of the other pages. */
const usesOfFrequent = 50

/**
 * The build's files with their source maps in the format `system`, which the first bundler does not write, and fewer of
 * them. `dir` is their folder; `frequent` are modules that nearly every start needs.
 */
export async function rewriteFiles(
  built: readonly Rollup.OutputChunk[],
  { dir, loader, frequent }: { dir: string; loader: string; frequent: readonly string[] },
) {
  // With the paths that they will have, from which their source maps lead to the sources.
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
        // The short names of imports come from the other file and change with it. Here each file gets its own.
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
          // Browsers read text of one byte for each letter faster, and keep it in half the room.
          text.replace(/[^\0-\x7f]/g, (letter) => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`)
          // The page runs the entry before all others.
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
