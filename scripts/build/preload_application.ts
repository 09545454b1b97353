import type { HtmlTagDescriptor, Plugin } from 'vite'
import { withImports } from './with_imports.ts'

/** The font in which the application first speaks. */
const font = /vazirmatn-arabic-.*\.woff2$/

/**
 * Names the files that a start needs in the page, so that the browser reads them while the small entry runs: those of
 * the application, and as `link[rel=signed-in]` those that only signed-in accounts need, for the entry to ask for.
 */
export function preloadApplication({ signedIn }: { signedIn: string }): Plugin {
  return {
    name: 'preload-application',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(_, { bundle = {}, chunk: entry }) {
        const files = Object.values(bundle).filter((file) => file.type === 'chunk')
        const later = files.find(({ moduleIds }) => moduleIds.some((id) => id.endsWith(signedIn)))
        if (!entry || !later) throw new Error(`No file of the build is made from ${signedIn}`)
        // The entry and what it imports stand in the page already.
        const named = withImports([entry.fileName], bundle)
        const early = withImports([entry.fileName, ...entry.dynamicImports], bundle)
        const first = [...early].filter((name) => !named.has(name))
        const more = [...withImports([later.fileName], bundle)].filter((name) => !early.has(name))
        const styles = files
          .filter(({ fileName }) => first.includes(fileName))
          .flatMap(({ viteMetadata }) => [...(viteMetadata?.importedCss ?? [])])
        const fonts = Object.keys(bundle).filter((name) => font.test(name))
        return [
          ...[...first, ...new Set(styles), ...fonts].map(tagFor),
          ...more.map((file) => link({ rel: 'signed-in', href: `/${file}` })),
        ]
      },
    },
  }
}

const link = (attrs: HtmlTagDescriptor['attrs']): HtmlTagDescriptor => ({
  tag: 'link',
  attrs,
  injectTo: 'head',
})

function tagFor(file: string): HtmlTagDescriptor {
  const href = `/${file}`
  if (file.endsWith('.js')) return link({ rel: 'modulepreload', href, crossorigin: true })
  // Browsers show nothing that stands behind a style sheet before it is there; the logo stands in front.
  if (file.endsWith('.css')) {
    return { ...link({ rel: 'stylesheet', href, crossorigin: true }), injectTo: 'body' }
  }
  return link({ rel: 'preload', as: 'font', type: 'font/woff2', href, crossorigin: true })
}
