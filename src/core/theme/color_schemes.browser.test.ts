import { argbFromHex, Hct, hexFromArgb, SchemeTonalSpot } from '@material/material-color-utilities'
import { expect, test } from 'vitest'
import { type ColorRole, colorRoleNames, colorVariable } from './color_roles'

const schemes = [
  { selector: ':root,\n.always-dark', light: '#0a849a', dark: '#086b7d' },
  { selector: '.green-scheme', light: '#4caf50', dark: '#4caf50' },
]

function colorsOf(seed: string, isDark: boolean): (role: ColorRole) => string {
  const scheme = new SchemeTonalSpot(Hct.fromInt(argbFromHex(seed)), isDark, 0)
  return (role) => hexFromArgb(role === 'onInverseSurface' ? scheme.inverseOnSurface : scheme[role])
}

// The colours are stored, because calculating them at every start takes a phone a quarter of a second and 100 kB of
// code. After a change of the seeds or roles, `npx vitest run -u color_schemes` updates the file.
test('color_schemes.css contains the colours that result from the seeds', async () => {
  const rules = schemes.map(({ selector, ...seeds }) => {
    const light = colorsOf(seeds.light, false)
    const dark = colorsOf(seeds.dark, true)
    const lines = colorRoleNames.map(
      (role) => `  ${colorVariable(role)}: light-dark(${light(role)}, ${dark(role)});\n`,
    )
    return `${selector} {\n${lines.join('')}}\n`
  })
  await expect(rules.join('\n')).toMatchFileSnapshot('./color_schemes.css')
})
