import mirrorRule from '@mui/stylis-plugin-rtl'
import type { Element, Middleware } from 'stylis'

/** What a change of sides can touch: left and right by name, four values in a row, offsets along the line. */
const sided = [
  'left|right|[ew]-resize|translate(?!Y)',
  '\\bdirection:(?<!-direction:)',
  'background(?:-position)?(?:-x)?:[^;]*%',
  'text-shadow:(?!none)|box-shadow:(?:inset )?-?[1-9.]',
  'border-radius:\\S+ ',
  '(?:margin|padding|border-(?:width|style|color)):(?:\\S+ ){3}',
]
const hasSides = new RegExp(sided.join('|'))

/** Mirrors the styles of right-to-left languages. Few rules have sides, and looking first is much cheaper. */
export const mirrorStyles: Middleware = (element, index, children, callback) => {
  if (element.type === 'rule' && !isSided(element)) return
  return mirrorRule(element, index, children, callback)
}

function isSided({ children }: Element): boolean {
  return Array.isArray(children) && children.some(({ value }) => hasSides.test(value))
}
