import type { Plugin, Rollup } from 'vite'
import { importTypeScript } from '../import_typescript.js'
import { withImports } from './with_imports.ts'

type Texts = Readonly<Record<string, readonly string[]>>
type Chunks = Readonly<Record<string, Rollup.RenderedChunk>>

/** The global object that contains the texts of the built application. Each file adds its own texts to it. */
const table = '(globalThis.tavoraTexts??={})'

/** Moves the texts into the files of the build that need them. Otherwise all texts would load with the first screen. */
export function textsWithViews(): Plugin {
  let texts: Texts = {}
  let named = new Map<string, ReadonlySet<string>>()
  const keysOf = (file: string, chunks: Chunks) => {
    const keys = named.get(file) ?? new Set(keysNamedIn(codeOf(chunks[file]), Object.keys(texts)))
    named.set(file, keys)
    return keys
  }
  return {
    name: 'texts-with-views',
    apply: 'build',
    async buildStart() {
      texts = (await importTypeScript('src/core/texts/all_texts.ts')).allTexts
      named = new Map()
    },
    load: {
      filter: { id: /\/core\/texts\/all_texts\.ts$/ },
      handler: () => `export const allTexts = ${table}`,
    },
    renderChunk(code, chunk, _, { chunks }) {
      const earlier = filesBefore(chunk.fileName, chunks).map((file) => keysOf(file, chunks))
      const own = [...keysOf(chunk.fileName, chunks)].filter((key) => !earlier.some((keys) => keys.has(key)))
      if (own.length === 0) return null
      const rows = Object.fromEntries(own.map((key) => [key, texts[key]]))
      // The texts go on the first line, so that all other lines keep their numbers in the source map.
      return { code: `Object.assign(${table},${JSON.stringify(rows)});${code}`, map: null }
    },
  }
}

/**
 * Returns the keys of all texts that a piece of code may need. A key can be written out, or be joined from its
 * beginning and a value: `help.value.${value}` may need all keys with this beginning.
 */
export function keysNamedIn(code: string, keys: readonly string[]): string[] {
  const literals = code.matchAll(/["'`](\w+\.[\w.]*)(?=["'`]|\$\{)/g)
  const names = new Set([...literals].map(([, name = '']) => name))
  const beginnings = [...names].filter((name) => !keys.includes(name))
  return keys.filter((key) => names.has(key) || beginnings.some((beginning) => key.startsWith(beginning)))
}

/** Returns the code of a file, without that of libraries and of the tables of texts. */
function codeOf(chunk: Rollup.RenderedChunk | undefined): string {
  return Object.entries(chunk?.modules ?? {})
    .filter(([id]) => !/\/(node_modules|core\/texts)\//.test(id))
    .map(([, { code }]) => code ?? '')
    .join('\n')
}

/** Returns the files that are always loaded before this one runs. */
function filesBefore(file: string, chunks: Chunks): string[] {
  const entries = Object.values(chunks).filter(({ isEntry }) => isEntry)
  const importsOf = (name: string) => chunks[name]?.imports ?? []
  const first = withImports(
    entries.flatMap(({ dynamicImports }) => dynamicImports),
    importsOf,
  )
  const imported = withImports([file], importsOf)
  const others = first.has(file) ? imported : new Set([...first, ...imported])
  // If two files import each other, neither is certain to come first: both contain their texts.
  return [...others].filter((other) => !withImports([other], importsOf).has(file))
}
