import { normalizeNumericInput } from '@/core/formats/numeric_input'

export type Direction = 'ltr' | 'rtl'

const rightToLeftLetter = /[\u0590-\u08FF\uFB1D-\uFDFF\uFE70-\uFEFC](?<=\p{L})/u

/** The direction of sentences in a language. */
export const directionIn = (language: string): Direction => (language === 'fa' ? 'rtl' : 'ltr')

/**
 * The direction of a text in a field; undefined without letters. A single right-to-left letter is enough for `rtl`, so
 * that the direction changes at most once while somebody types.
 */
export function directionOf(text: string): Direction | undefined {
  if (rightToLeftLetter.test(text)) return 'rtl'
  return /\p{L}/u.test(text) ? 'ltr' : undefined
}

/** Matches a word, but not "3x12", "80kg", links, addresses and mentions. Takes linear time, whatever people send. */
const word = /^[^\p{L}\p{Nd}@]*\p{L}(?:[\p{M}\u200C'’-]*\p{L})*[^\p{L}\p{Nd}@]*$/u

/** Matches Persian words that follow a count, such as "minutes". A number before them belongs to a Persian sentence. */
export const counted = String.raw` ?(?:ست|تایی|بار|تکرار|کیلو|کیلوگرم|کیلومتر|گرم|متر|دقیقه|ثانیه|روز|هفته|ماه|عدد|هزار|تومان)(?![\p{L}\u200C])`
const countsInPersian = new RegExp(String.raw`\d${counted}\D*\d`, 'u')

/**
 * The direction in which a line is read: "See you شنبه at 10:30" from the left, "Bench press رو امروز نزن" from the
 * right.
 */
function directionOfLine(line: string): Direction | undefined {
  const direction = directionOf(line)
  if (direction !== 'rtl') return direction
  // Persian counts after the last English word, as in "Leg curl ۴ ست ۱۲ تایی", make it a Persian sentence.
  const end = normalizeNumericInput(line.replace(/^.*\p{Script=Latin}/u, ''))
  if (countsInPersian.test(end)) return 'rtl'
  const words = line.split(/\s+/).filter((part) => word.test(part))
  const fromLeft = words.filter((part) => directionOf(part) === 'ltr')
  return fromLeft[0] === words[0] && fromLeft.length * 2 > words.length ? 'ltr' : 'rtl'
}

export interface WrittenLine {
  readonly text: string
  readonly direction: Direction | undefined
}

/**
 * Returns the lines with their directions. A line without letters, such as a time, has the direction of the line above
 * or, at the beginning, of the first line with letters.
 */
export function readLines(text: string): WrittenLine[] {
  const lines = text.split('\n')
  const directions = lines.map(directionOfLine)
  let direction = directions.find(Boolean)
  return lines.map((line, index) => {
    direction = directions[index] ?? direction
    return { text: line, direction }
  })
}
