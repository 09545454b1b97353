import { withImports } from '../with_imports.ts'
import type { Script } from './rewrite_files.ts'

const moduleScript = /<script type="module"[^>]*><\/script>/

/**
 * Names the files that a start needs in the page, so that the browser reads them while the small entry runs: those of
 * the application, and as `link[rel=NAME]` what only some starts need, for the entry to ask for.
 */
export function nameScripts(
  html: string,
  scripts: readonly Script[],
  starts: Readonly<Record<string, string>>,
): string {
  const entry = scripts.find(({ isEntry }) => isEntry)
  if (!entry || !moduleScript.test(html)) throw new Error('The page has no script')
  const build = Object.fromEntries(scripts.map((script) => [script.fileName, script]))
  const early = withImports([entry.fileName, ...entry.dynamicImports], build)
  const links = Object.entries(starts).flatMap(([rel, module]) => {
    const script = scripts.find(({ modules }) => modules.some((id) => id.endsWith(module)))
    if (!script) throw new Error(`No file of the build is made from ${module}`)
    const needed = [...withImports([script.fileName], build)].filter((name) => !early.has(name))
    return needed.map((name) => `<link rel="${rel}" href="/${name}">`)
  })
  // As scripts they are not only fetched but compiled while the entry runs.
  const tags = [...early].map((name) => `<script defer crossorigin src="/${name}"></script>`)
  return html.replace(moduleScript, [...tags, ...links].join('\n    '))
}
