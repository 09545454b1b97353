import type { Direction } from './app_theme'

const rightToLeftLetter = /[\u0590-\u08FF\uFB1D-\uFDFF\uFE70-\uFEFC](?<=\p{L})/u
const rightToLeftMark = '\u200F'

/**
 * How a text runs; undefined without letters. One letter of a script from right to left is enough: "3x12 اسکوات با 80kg"
 * reads well only from the right.
 */
export function directionOf(text: string): Direction | undefined {
  if (rightToLeftLetter.test(text)) return 'rtl'
  return /\p{L}/u.test(text) ? 'ltr' : undefined
}

/**
 * Lets each line run as it was written, and one without letters as the line above it. By itself the browser goes by the
 * first letter, and begins on the left without one.
 */
export function withDirections(text: string): string {
  const lines = text.split('\n')
  let direction = lines.map(directionOf).find(Boolean)
  return lines
    .map((line) => {
      direction = directionOf(line) ?? direction
      return direction === 'rtl' && directionOf(line.charAt(0)) !== 'rtl' ? `${rightToLeftMark}${line}` : line
    })
    .join('\n')
}
