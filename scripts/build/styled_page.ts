import type { Plugin, Rollup } from 'vite'

/** The font for the application's default language, Persian. */
const font = /vazirmatn-arabic-.*\.woff2$/

const styleLink = /<link rel="stylesheet"[^>]*href="\/([^"]+)"[^>]*>/g

/**
 * Writes the styles into the page, because scripts have to wait for all style sheets that are still loading. Also lets
 * the browser load the font at once.
 */
export function styledPage(): Plugin {
  return {
    name: 'styled-page',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler: (html, { bundle = {} }) => ({
        html: html.replaceAll(styleLink, (_link, file: string) => `<style>${stylesIn(file, bundle)}</style>`),
        tags: Object.keys(bundle)
          .filter((name) => font.test(name))
          .map((name) => ({
            tag: 'link',
            attrs: { rel: 'preload', href: `/${name}`, as: 'font', type: 'font/woff2', crossorigin: true },
            injectTo: 'head',
          })),
      }),
    },
    generateBundle: {
      order: 'post',
      handler(_, bundle) {
        // All pages contain the styles now.
        for (const file of Object.keys(bundle)) if (file.endsWith('.css')) delete bundle[file]
      },
    },
  }
}

function stylesIn(file: string, bundle: Rollup.OutputBundle): string {
  const sheet = bundle[file]
  if (sheet?.type !== 'asset') throw new Error(`${file} is not in the bundle`)
  return String(sheet.source)
}
