import { normalizeNumericInput } from '@/core/formats/numeric_input'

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

/** Neither "3x12" and "80kg" nor links, addresses and mentions. Its time grows with the length, whatever somebody sends. */
const word = /^[^\p{L}\p{Nd}@]*\p{L}(?:[\p{M}\u200C'’-]*\p{L})*[^\p{L}\p{Nd}@]*$/u

/** A number before it belongs to a Persian sentence. */
export const counted = String.raw` ?(?:ست|تایی|بار|تکرار|کیلو|کیلوگرم|کیلومتر|گرم|متر|دقیقه|ثانیه|روز|هفته|ماه|عدد|هزار|تومان)(?![\p{L}\u200C])`
const countsInPersian = new RegExp(String.raw`\d${counted}\D*\d`, 'u')

/** How a line is shown: "See you شنبه at 10:30" reads from the left, "Bench press رو امروز نزن" from the right. */
function directionOfLine(line: string): Direction | undefined {
  const direction = directionOf(line)
  if (direction !== 'rtl') return direction
  // "Leg curl ۴ ست ۱۲ تایی" is a Persian sentence.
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

/** A line without letters, such as a time, runs as the one above it. */
export function readLines(text: string): WrittenLine[] {
  const lines = text.split('\n')
  const directions = lines.map(directionOfLine)
  let direction = directions.find(Boolean)
  return lines.map((line, index) => {
    direction = directions[index] ?? direction
    return { text: line, direction }
  })
}
