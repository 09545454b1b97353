import type { Plugin } from 'vite'

/** What libraries do, and nobody here needs. */
const changes = [
  // At each start a theme for pages without one. Ours all have one.
  { file: '@mui/material/Box/Box.mjs', from: 'createTheme()', to: '{}' },
  { file: '@mui/material/styles/defaultTheme.mjs', from: 'createTheme()', to: '{}' },
  // At each start one pattern of four hundred names, which browsers take ten times as long to prepare as a set of them.
  {
    file: '@emotion/is-prop-valid/dist/emotion-is-prop-valid.esm.js',
    from: /\/\^\(\(([\w|:-]+)\)\|(\(.+\))\)\$\//,
    to: "{ names: new Set('$1'.split('|')), test(name) { return this.names.has(name) || /^$2$/.test(name) } }",
  },
  // A copy of the encoder's code for each voice, which the browser keeps as long as it has an address.
  {
    file: '@mediabunny/aac-encoder/dist/bundles/mediabunny-aac-encoder.mjs',
    from: 'return worker;',
    to: 'URL.revokeObjectURL(url); return worker;',
  },
]

/** Takes that out: without it the first picture stands a twentieth sooner. Stops the build when a new version is not as expected. */
export function leanLibraries(): Plugin {
  return {
    name: 'lean-libraries',
    apply: 'build',
    enforce: 'pre',
    transform(code, id) {
      const change = changes.find(({ file }) => id.endsWith(file))
      if (!change) return null
      const lean = code.replace(change.from, change.to)
      return lean === code ? this.error(`${change.file} has changed`) : { code: lean, map: null }
    },
  }
}
