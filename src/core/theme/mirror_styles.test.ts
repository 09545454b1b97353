import mirrorRule from '@mui/stylis-plugin-rtl'
import { compile, middleware, serialize, stringify } from 'stylis'
import { expect, it } from 'vitest'
import { mirrorStyles } from './mirror_styles'

it.each([
  'margin-left: 4px',
  'text-align: right',
  'padding: 1px 2px 3px 4px',
  'border-color: red green blue white',
  'border-radius: 4px 0',
  'transform: translate(14px, 9px) scale(1)',
  'box-shadow: 2px 0 4px black',
  'box-shadow: inset -2px 0 black',
  'text-shadow: black 1px 0',
  'background: url(a.png) 20% 0',
  'background-position-x: 20%',
  'cursor: e-resize',
  'direction: ltr',
  'padding: 1px 2px',
  'flex-direction: column',
  'transition: background-color 250ms linear 0ms',
])('mirrors what the whole plug-in would: %s', (declaration) => {
  const write = (mirror: typeof mirrorStyles) =>
    serialize(
      compile(`.a{color:red;${declaration};&:hover{${declaration}}}`),
      middleware([mirror, stringify]),
    )
  expect(write(mirrorStyles)).toBe(write(mirrorRule))
})
