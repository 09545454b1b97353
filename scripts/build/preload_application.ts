import type { HtmlTagDescriptor, Plugin, Rollup } from 'vite'
import { withImports } from './with_imports.ts'

/** The font in which the application first speaks. */
const font = /vazirmatn-arabic-.*\.woff2$/

const styleLink = /<link rel="stylesheet"[^>]*href="\/([^"]+)"[^>]*>/g

/**
 * Names the files that a start needs in the page, so that the browser reads them while the small entry runs: those of
 * the application, and as `link[rel=signed-in]` those that only signed-in accounts need, for the entry to ask for. The
 * styles are written into the page, because scripts wait for every sheet that is on its way.
 */
export function preloadApplication({ signedIn }: { signedIn: string }): Plugin {
  return {
    name: 'preload-application',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle = {}, chunk: entry }) {
        const files = Object.values(bundle).filter((file) => file.type === 'chunk')
        const later = files.find(({ moduleIds }) => moduleIds.some((id) => id.endsWith(signedIn)))
        if (!entry || !later) throw new Error(`No file of the build is made from ${signedIn}`)
        // The entry and what it imports stand in the page already.
        const named = withImports([entry.fileName], bundle)
        const early = withImports([entry.fileName, ...entry.dynamicImports], bundle)
        const first = [...early].filter((name) => !named.has(name))
        const more = [...withImports([later.fileName], bundle)].filter((name) => !early.has(name))
        const fonts = Object.keys(bundle).filter((name) => font.test(name))
        return {
          html: html.replaceAll(
            styleLink,
            (_link, file: string) => `<style>${takeStyles(file, bundle)}</style>`,
          ),
          tags: [
            ...first.map((file) => link('modulepreload', file, { crossorigin: true })),
            ...fonts.map((file) =>
              link('preload', file, { as: 'font', type: 'font/woff2', crossorigin: true }),
            ),
            ...more.map((file) => link('signed-in', file)),
          ],
        }
      },
    },
  }
}

const link = (rel: string, file: string, more?: HtmlTagDescriptor['attrs']): HtmlTagDescriptor => ({
  tag: 'link',
  attrs: { rel, href: `/${file}`, ...more },
  injectTo: 'head',
})

function takeStyles(file: string, bundle: Rollup.OutputBundle): string {
  const sheet = bundle[file]
  if (sheet?.type !== 'asset') throw new Error(`${file} is not in the bundle`)
  delete bundle[file]
  return String(sheet.source)
}
