import type { Plugin } from 'vite'

/** Replaces code of libraries that does needless work. */
const changes = [
  // The library creates this theme at each start, for pages without one. All of ours have one.
  { file: '@mui/material/Box/Box.mjs', from: 'createTheme()', to: '{}' },
  { file: '@mui/material/styles/defaultTheme.mjs', from: 'createTheme()', to: '{}' },
  // A regular expression with 400 names, created at each start, which takes browsers ten times as long as a set.
  {
    file: '@emotion/is-prop-valid/dist/emotion-is-prop-valid.esm.js',
    from: /\/\^\(\(([\w|:-]+)\)\|(\(.+\))\)\$\//,
    to: "{ names: new Set('$1'.split('|')), test(name) { return this.names.has(name) || /^$2$/.test(name) } }",
  },
  // Each voice message makes a copy of the encoder's code, which the browser keeps until its URL is revoked.
  {
    file: '@mediabunny/aac-encoder/dist/bundles/mediabunny-aac-encoder.mjs',
    from: 'return worker;',
    to: 'URL.revokeObjectURL(url); return worker;',
  },
]

/** Applies these changes: the first screen appears 5 % earlier. Stops the build if the replaced code has changed. */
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
