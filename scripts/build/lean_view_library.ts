import type { Plugin } from 'vite'

/** What the view library does at each start, and nobody here needs. */
const changes = [
  // A theme for pages without one. Ours all have one.
  { file: '@mui/material/Box/Box.mjs', from: 'createTheme()', to: '{}' },
  { file: '@mui/material/styles/defaultTheme.mjs', from: 'createTheme()', to: '{}' },
  // One pattern of four hundred names, which browsers take ten times as long to prepare as a set of them.
  {
    file: '@emotion/is-prop-valid/dist/emotion-is-prop-valid.esm.js',
    from: /\/\^\(\(([\w|:-]+)\)\|(\(.+\))\)\$\//,
    to: "{ names: new Set('$1'.split('|')), test(name) { return this.names.has(name) || /^$2$/.test(name) } }",
  },
]

/** Takes that out, a twentieth of the time until the first picture. Stops the build when a new version is not as expected. */
export function leanViewLibrary(): Plugin {
  return {
    name: 'lean-view-library',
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
