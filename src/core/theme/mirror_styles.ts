import type { Middleware } from 'stylis'

/**
 * Mirrors styles for right-to-left languages, by swapping left and right. A declaration after the comment `@noflip`
 * stays as it is. This is our own code, because the libraries for it take a tenth of a second to start.
 */
export const mirrorStyles: Middleware = (element, index, siblings) => {
  if (element.type !== 'decl') return
  const before = siblings[index - 1]
  if (before?.type === 'comm' && before.value.includes('@noflip')) return
  const [property, value] = [String(element.props), String(element.children)]
  element.return = `${swapSides(property)}:${(special[property] ?? swapSides)(value)};`
}

/** Swaps the words left and right, but not in a URL. */
const swapSides = (text: string) =>
  text.replace(/url\([^)]*\)|\b(?:left|right)\b/g, (word) =>
    word === 'left' ? 'right' : word === 'right' ? 'left' : word,
  )

const negate = (length: string) =>
  length.startsWith('-') ? length.slice(1) : /^0\D*$/.test(length) ? length : `-${length}`

/** Splits a value at the separator, except within parentheses. */
function split(value: string, separator: ' ' | ','): string[] {
  const parts = ['']
  let depth = 0
  for (const character of value) {
    if (character === '(') depth++
    else if (character === ')') depth--
    if (depth === 0 && character === separator) parts.push('')
    else parts[parts.length - 1] += character
  }
  return parts
}

/** Swaps the second and the fourth of four values, which stand for top, right, bottom and left. */
function swapFour(value: string): string {
  const [top, right, bottom, left, ...more] = split(value, ' ')
  return left ? [top, left, bottom, right, ...more].join(' ') : value
}

/** Swaps the corners, which are given clockwise from the top left. A missing one is the same as the opposite corner. */
function swapCorners(value: string): string {
  const [first, second, third = first, fourth = second, ...more] = split(value, ' ')
  return second ? [second, first, fourth, third, ...more].join(' ') : value
}

/** Negates the first length of each shadow. A colour or `inset` may stand before it. */
function swapShadows(value: string): string {
  const shadows = split(value, ',').map((shadow) => {
    const parts = split(shadow, ' ')
    const across = parts.findIndex((part) => /^-?[\d.]/.test(part))
    return parts.map((part, index) => (index === across ? negate(part) : part)).join(' ')
  })
  return shadows.join(',')
}

/** Swaps left and right, and makes the first percentage count from the other side. */
const swapPlace = (value: string) =>
  swapSides(value).replace(/-?[\d.]+(?=%)/, (percent) => String(100 - Number(percent)))

/** Properties whose values depend on left and right without naming them. */
const special: Readonly<Record<string, (value: string) => string>> = {
  margin: swapFour,
  padding: swapFour,
  'border-width': swapFour,
  'border-style': swapFour,
  'border-color': swapFour,
  'border-radius': swapCorners,
  'box-shadow': swapShadows,
  'text-shadow': swapShadows,
  transform: (value) =>
    value.replace(/(translate(?:X|3d)?\()(-?[\d.]+[a-z%]*)/g, (_, start, across) => start + negate(across)),
  background: swapPlace,
  'background-position': swapPlace,
  'background-position-x': swapPlace,
  cursor: (value) => value.replace(/[ew](?=-resize)/, (side) => (side === 'e' ? 'w' : 'e')),
  direction: (value) => (value === 'ltr' ? 'rtl' : value === 'rtl' ? 'ltr' : value),
}
