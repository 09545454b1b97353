import type { HtmlTagDescriptor, Plugin } from 'vite'

/** The font in which the application first speaks. */
const font = /vazirmatn-arabic-.*\.woff2$/

/** Lets the browser fetch the application at once, and not only when the small entry asks for it. */
export function preloadApplication(): Plugin {
  return {
    name: 'preload-application',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(_, { bundle = {}, chunk }) {
        const files = new Set<string>()
        const add = (name: string) => {
          const found = bundle[name]
          if (files.has(name) || found?.type !== 'chunk') return
          files.add(name)
          for (const style of found.viteMetadata?.importedCss ?? []) files.add(style)
          found.imports.forEach(add)
        }
        chunk?.dynamicImports.forEach(add)
        for (const name of Object.keys(bundle)) if (font.test(name)) files.add(name)
        return [...files].map(tagFor)
      },
    },
  }
}

function tagFor(file: string): HtmlTagDescriptor {
  const href = `/${file}`
  const attrs = file.endsWith('.js')
    ? { rel: 'modulepreload', href, crossorigin: true }
    : file.endsWith('.css')
      ? { rel: 'stylesheet', href, crossorigin: true }
      : { rel: 'preload', as: 'font', type: 'font/woff2', href, crossorigin: true }
  // Browsers show nothing that stands behind a style sheet before it is there; the logo stands in front.
  return { tag: 'link', attrs, injectTo: file.endsWith('.css') ? 'body' : 'head' }
}
