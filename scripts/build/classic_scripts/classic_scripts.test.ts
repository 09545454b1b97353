import { build } from 'vite'
import { expect, it } from 'vitest'
import { classicScripts } from './classic_scripts'

const start = "export const show = (text) => document.body.append(text); import('page'); import('other')"
const modules = {
  start,
  page: "import { show } from 'start'; show('Hello')",
  other: "import { show } from 'start'; show('Another page')",
}

/** Builds the modules and returns the names of the files. */
async function filesOf(sources: Record<string, string>): Promise<string[]> {
  const built = await build({
    configFile: false,
    logLevel: 'error',
    plugins: [
      { name: 'modules', resolveId: (id) => (id in sources ? id : null), load: (id) => sources[id] },
      classicScripts({ starts: {}, readAhead: [] }),
    ],
    build: { write: false, rolldownOptions: { input: 'start' } },
  })
  return [built]
    .flat()
    .flatMap((result) => ('output' in result ? result.output : []))
    .map(({ fileName }) => fileName)
}

it.each<[what: string, change: Partial<typeof modules>]>([
  ['a text', { page: "import { show } from 'start'; show('Welcome')" }],
  ['shared code', { start: `const { body } = document; body.append(body, body, body); ${start}` }],
  [
    'one more shared function',
    {
      start: `export const hide = () => document.body.remove(); ${start}`,
      page: "import { hide, show } from 'start'; hide(); show('Hello')",
    },
  ],
])('renames only changed files, so that phones can keep all others: %s', async (_, change) => {
  const old = await filesOf(modules)
  const renamed = (await filesOf({ ...modules, ...change })).filter((file) => !old.includes(file))
  expect(renamed.map((file) => /(\w+)-/.exec(file)?.[1]).toSorted()).toEqual(Object.keys(change).toSorted())
})
