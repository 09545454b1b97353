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
  const directions = lines.map(directionOfLine)
  let direction = directions.find(Boolean)
  return lines.map((line, index) => {
    direction = directions[index] ?? direction
    return { text: line, direction }
  })
}

export interface WrittenPart {
  readonly text: string
  /**
   * How a number keeps its order beside Persian words: `apart` from what stands around it, or `on` with the English that
   * follows it.
   */
  readonly runs?: 'apart' | 'on'
}

const amount = String.raw`\p{Nd}+(?:[.,:/٫٬،]\p{Nd}+)*`
/** "3-1-2-0", "4×10", "20+10+5", "+2.5": the browser would turn them around. */
const joined = String.raw`(?:\+|(?<![^\s(])-)?${amount}(?:(?:[+–-]| ?[×*] ?)${amount})*`
/** The groups of one number: of a phone, … */
const between = '[ ()-]{0,3}'
const phone = String.raw`(?:\((?=\+?\p{Nd}{2,4}\)))?(?:[0۰٠]\p{Nd}{2}(?:${between}\p{Nd}){8}|\+\p{Nd}{1,3}(?:${between}\p{Nd}){8,10})`
/** … of a bank account, or of a bank card, which no row of round numbers is. */
const account = String.raw`\p{Nd}{2}(?: \p{Nd}{4}){5} \p{Nd}{2}`
const card = String.raw`(?!(?:\p{Nd}{3}[05۰۵٠٥][ -]{0,3}){4})[2-9۲-۹٢-٩]\p{Nd}{3}(?:[ -]{1,3}\p{Nd}{4}){3}`

const besidePersian = new RegExp(
  String.raw`(?<groups>(?:${phone}|${account}|${card})(?![+–-]?\p{Nd}))|(?<number>${joined})(?=(?<unit>[+×*–-]?\p{Script=Latin}| [\p{Ll}X])?)|(?<sign>[#@])(?=\p{Script=Latin})|[\p{L}\p{M}]+`,
  'gu',
)
const besideEnglish = new RegExp(String.raw`${joined}\p{Script=Latin}*(?: ${joined}\p{Script=Latin}*)*`, 'gu')

/** The parts of a line, in which numbers have to be told from words. */
export function splitNumbers(line: string, direction: Direction | undefined): WrittenPart[] {
  const parts: WrittenPart[] = []
  let end = 0
  const add = (text: string, index: number, runs: WrittenPart['runs']) => {
    if (index > end) parts.push({ text: line.slice(end, index) })
    parts.push({ text, runs })
    end = index + text.length
  }
  if (direction === 'ltr') {
    if (rightToLeftLetter.test(line))
      for (const { 0: text, index } of line.matchAll(besideEnglish)) add(text, index, 'apart')
  } else {
    // What follows English, as in "Week 2", runs on with it.
    let before: Direction | undefined
    for (const { 0: text, index, groups } of line.matchAll(besidePersian)) {
      if (!groups?.groups && !groups?.number && !groups?.sign) before = directionOf(text)
      else if (before === 'ltr') continue
      else if (groups.unit || groups.sign) add(text, index, 'on')
      else if (groups.groups || /[+×*–-]/.test(text)) add(text, index, 'apart')
    }
  }
  return end < line.length ? [...parts, { text: line.slice(end) }] : parts
}
