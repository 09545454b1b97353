import { withImports } from '../with_imports.ts'
import type { Script } from './rewrite_files.ts'

const moduleScript = /<script type="module"[^>]*src="([^"]+)"[^>]*><\/script>/

/**
 * Puts the scripts that a start needs into the page, so that the browser loads them while the small entry runs. Those
 * that only some starts need become `link[rel=NAME]`: the application loads them if they are needed. For the loader,
 * there is a table with the URLs of all files, by the names that they use in their imports.
 */
export function nameScripts(
  html: string,
  scripts: readonly Script[],
  starts: Readonly<Record<string, string>>,
  addresses: Readonly<Record<string, string>>,
): string {
  const importsOf = (name: string) => scripts.find(({ fileName }) => fileName === name)?.imports ?? []
  const scriptOf = (source: string) => {
    const script = scripts.find(({ sources }) => sources.some((id) => id.endsWith(source)))
    if (!script) throw new Error(`No file of the build is made from ${source}`)
    return script
  }
  return html.replace(moduleScript, (_tag, source: string) => {
    const entry = scriptOf(source)
    const early = withImports([entry.fileName, ...entry.dynamicImports], importsOf)
    // With `script` tags, the browser not only loads the files while the entry runs, but also compiles them.
    const tags = [...early].map(
      (name) => `<script defer crossorigin src="${addresses[`./${name}`]}"></script>`,
    )
    const links = Object.entries(starts).flatMap(([rel, module]) => {
      const needed = [...withImports([scriptOf(module).fileName], importsOf)].filter(
        (name) => !early.has(name),
      )
      return needed.map((name) => `<link rel="${rel}" href="${addresses[`./${name}`]}">`)
    })
    const table = `<script type="application/json" id="addresses">${JSON.stringify(addresses)}</script>`
    return [...tags, ...links, table].join('\n    ')
  })
}
