import { compile, middleware, serialize, stringify } from 'stylis'
import { expect, it } from 'vitest'
import { hoverStyles } from './hover_styles'

it.each([
  ['.a:hover{color:red;}', '.a:hover{@media (hover:hover){color:red;}}'],
  ['.a,.a:hover{color:red;}', '.a,.a:hover{color:red;}'],
])('converts %s to %s', (rule, expected) => {
  expect(serialize(compile(rule), middleware([hoverStyles, stringify]))).toBe(expected)
})
