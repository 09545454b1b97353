export type Direction = 'ltr' | 'rtl'

const rightToLeftLetter = /[\u0590-\u08FF\uFB1D-\uFDFF\uFE70-\uFEFC](?<=\p{L})/u

/** How sentences in a language run. */
export const directionIn = (language: string): Direction => (language === 'fa' ? 'rtl' : 'ltr')

/** How a text runs in a field, where one letter of a script from right to left is enough; undefined without letters. */
export function directionOf(text: string): Direction | undefined {
  if (rightToLeftLetter.test(text)) return 'rtl'
  return /\p{L}/u.test(text) ? 'ltr' : undefined
}

/** Neither "3x12" and "80kg" nor links, addresses and mentions. */
const word = /^[^\p{L}\p{Nd}@]*\p{L}[\p{L}\p{M}\u200C'’-]*[^\p{L}\p{Nd}@]*$/u

/** How a line is shown: "See you شنبه at 10:30" reads from the left, "Bench press رو امروز نزن" from the right. */
function directionOfLine(line: string): Direction | undefined {
  const direction = directionOf(line)
  if (direction !== 'rtl') return direction
  const words = line.split(/\s+/).filter((part) => word.test(part))
  const fromLeft = words.filter((part) => directionOf(part) === 'ltr')
  return fromLeft[0] === words[0] && fromLeft.length * 2 > words.length ? 'ltr' : 'rtl'
}

export interface WrittenLine {
  readonly text: string
  readonly direction: Direction | undefined
}

/** A line without letters, such as a time, runs as the one above it. */
export function readLines(text: string): WrittenLine[] {
  const lines = text.split('\n')
  let direction = lines.map(directionOfLine).find(Boolean)
  return lines.map((line) => {
    direction = directionOfLine(line) ?? direction
    return { text: line, direction }
  })
}

/** Side by side, such as "100 110 120", "10:30" and "1,200,000". */
const numbers = /(\+?\p{Nd}+(?:[ .,:/٫٬-]\p{Nd}+)*)/u
/** Groups of one number: of a phone, or of a bank card, which no row of round numbers is. */
const groups =
  /(?<!\p{Nd}[.,:/٫٬]?)((?:\+\p{Nd}|[0۰]\p{Nd}{2})(?:[ -]?\p{Nd}){7,13}|(?<!\p{Nd}[ -])(?!(?:\p{Nd}{3}[05۰۵][ -]?){4})[4-9۴-۹]\p{Nd}{3}(?:[ -]\p{Nd}{4}){3})(?![ -]?\p{Nd}|[.,:/٫٬]\p{Nd})/u

/**
 * The parts of a line, every second of them one that runs from the left by itself. Beside Persian words numbers follow
 * each other from the right: so "100 110 120" is read in a Persian line, but no phone number, and nothing in an English
 * line.
 */
export function splitNumbers(line: string, direction: Direction | undefined): string[] {
  if (direction === 'ltr' && !rightToLeftLetter.test(line)) return [line]
  return line.split(direction === 'ltr' ? numbers : groups)
}
