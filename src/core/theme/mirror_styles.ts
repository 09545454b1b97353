import mirrorRule from '@mui/stylis-plugin-rtl'
import type { Element, Middleware } from 'stylis'

/** What a change of sides can touch: left and right by name, four values in a row, offsets along the line. */
const hasSides =
  /left|right|direction|[ew]-resize|translate(?!Y)|-shadow:(?!none)|background(?:-position)?(?:-x)?:[^;]*%|radius:\S+\s|(?:margin|padding|border-width|border-style|-color):(?:\S+\s){3}/

/** Mirrors the styles of right-to-left languages. Most rules have no sides, and looking first is much cheaper. */
export const mirrorStyles: Middleware = (element, index, children, callback) => {
  if (element.type === 'rule' && !declares(element)) return
  return mirrorRule(element, index, children, callback)
}

function declares({ children }: Element): boolean {
  return typeof children === 'string'
    ? hasSides.test(children)
    : children.some((child) => hasSides.test(child.value))
}
