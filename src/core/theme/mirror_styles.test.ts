import { compile, middleware, serialize, stringify } from 'stylis'
import { expect, it } from 'vitest'
import { mirrorStyles } from './mirror_styles'

const mirrored = (styles: string) => serialize(compile(styles), middleware([mirrorStyles, stringify]))

it.each([
  ['margin-left:4px', 'margin-right:4px'],
  ['text-align:right', 'text-align:left'],
  ['padding:1px 2px 3px 4px', 'padding:1px 4px 3px 2px'],
  ['border-color:red green blue white', 'border-color:red white blue green'],
  ['border-radius:4px 0', 'border-radius:0 4px 0 4px'],
  ['transform:translate(14px, 9px) scale(1)', 'transform:translate(-14px, 9px) scale(1)'],
  ['box-shadow:2px 0 4px black', 'box-shadow:-2px 0 4px black'],
  ['box-shadow:0px 1px rgba(0, 0, 0, 0.2),2px 0 red', 'box-shadow:0px 1px rgba(0, 0, 0, 0.2),-2px 0 red'],
  ['padding-left:env(safe-area-inset-left)', 'padding-right:env(safe-area-inset-right)'],
  ['box-shadow:inset -2px 0 black', 'box-shadow:inset 2px 0 black'],
  ['text-shadow:black 1px 0', 'text-shadow:black -1px 0'],
  ['background:url(a.png) 20% 0', 'background:url(a.png) 80% 0'],
  ['background-position-x:20%', 'background-position-x:80%'],
  ['cursor:e-resize', 'cursor:w-resize'],
  ['direction:ltr', 'direction:rtl'],
  ['flex-direction:column', 'flex-direction:column'],
  ['/* @noflip */left:4px', 'left:4px'],
])('mirrors %s to %s', (declaration, expected) => {
  expect(mirrored(`.a{color:red;${declaration};}`)).toBe(`.a{color:red;${expected};}`)
})
