export type Direction = 'ltr' | 'rtl'

const rightToLeftLetter = /[\u0590-\u08FF\uFB1D-\uFDFF\uFE70-\uFEFC](?<=\p{L})/u

/** How sentences in a language run. */
export const directionIn = (language: string): Direction => (language === 'fa' ? 'rtl' : 'ltr')

/**
 * How a text runs in a field, where one letter of a script from right to left is enough, so that it turns once at most
 * while somebody writes; undefined without letters.
 */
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

/** What is written without a space is one: "10:30", "1,200,000", "3-1-2-0", "4×10", "+2.5kg". */
const one = String.raw`\+?\p{Nd}(?:[\p{Nd}\p{Script=Latin}.,:/٫٬×*–-]*[\p{Nd}\p{Script=Latin}])?`
/** The groups of a phone's number, which begins with "+" or zero, … */
const phone = String.raw`(?:\+\p{Nd}|[0۰]\p{Nd}{2})(?:[ -]?\p{Nd}){7,13}(?![ -]?\p{Nd})`
/** … and of a bank card. No row of round numbers is one. */
const card = String.raw`(?<!\p{Nd} )(?!(?:\p{Nd}{3}[05۰۵][ -]?){4})[4-9۴-۹]\p{Nd}{3}(?:[ -]\p{Nd}{4}){3}(?![ -]?\p{Nd})`

const besideEnglish = new RegExp(`(${one}(?: ${one})*)`, 'u')
/** One that follows English words, as in "Week 2", belongs to them. */
const besidePersian = new RegExp(`(?<!\\p{Script=Latin}\\P{L}*)(${phone}|${card}|${one})`, 'u')

/**
 * The parts of a line, every second of them a number that runs from the left by itself. Numbers with spaces between them
 * follow each other as the line does: in a Persian one, "100 110 120" begins at the right.
 */
export function splitNumbers(line: string, direction: Direction | undefined): string[] {
  if (direction === 'ltr' && !rightToLeftLetter.test(line)) return [line]
  return line.split(direction === 'ltr' ? besideEnglish : besidePersian)
}
