import type { Direction } from './app_theme'

const rightToLeftLetter = /[\u0590-\u08FF\uFB1D-\uFDFF\uFE70-\uFEFC](?<=\p{L})/u

/** Of a phone or a bank card. In a line from right to left, its groups would change their places. */
const groupedNumber =
  /(?:\+\p{Nd}{1,3}|[0۰]\p{Nd}{2,3})(?:[ -]\p{Nd}{2,4}){2,}|\p{Nd}{4}(?:[ -]\p{Nd}{4}){3}/gu

/** Characters without a form. The browser lets a text run as the first letter or mark in it. */
const marks = { ltr: '\u200E', rtl: '\u200F' }
/** Around a part that runs by itself. */
const isolate = (part: string, direction: Direction = 'ltr') =>
  `${direction === 'ltr' ? '\u2066' : '\u2067'}${part}\u2069`

/**
 * How a text runs; undefined without letters. One letter of a script from right to left is enough: "3x12 اسکوات با 80kg"
 * reads well only from the right.
 */
export function directionOf(text: string): Direction | undefined {
  if (rightToLeftLetter.test(text)) return 'rtl'
  return /\p{L}/u.test(text) ? 'ltr' : undefined
}

/** What people have written, for a view with `dir="auto"`: each line runs as it was meant. */
export function withDirections(text: string): string {
  return directedLines(text)
    .map(({ line, direction }) => {
      if (direction !== 'rtl') return line
      const marked = line.replace(groupedNumber, (number) => isolate(number))
      return directionOf(line.charAt(0)) === 'rtl' ? marked : `${marks.rtl}${marked}`
    })
    .join('\n')
}

/** The same where all lines stand in one, beside each other. */
export function inOneLine(text: string): string {
  const lines = directedLines(text.trim())
  const [first] = lines
  if (!first || lines.length === 1) return withDirections(text)
  const parts = lines.map(({ line, direction }) => isolate(withDirections(line), direction))
  return `${first.direction ? marks[first.direction] : ''}${parts.join(' ')}`
}

/** One without letters, such as a time, runs as the line above it. */
function directedLines(text: string): { line: string; direction: Direction | undefined }[] {
  const lines = text.split('\n')
  let direction = lines.map(directionOf).find(Boolean)
  return lines.map((line) => {
    direction = directionOf(line) ?? direction
    return { line, direction }
  })
}
