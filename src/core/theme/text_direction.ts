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

const amount = String.raw`\d+(?:[.,:/٬،]\d+)*`
/** "3-1-2-0", "4×10", "20+10+5", "+2.5": the browser would turn them around. */
const joined = String.raw`(?:\+|(?<![^\s(])-)?${amount}(?:(?:[+–-]| ?[×*] ?)${amount})*`
/** The groups of one number: of a phone, here or abroad, … */
const between = '[ ()-]{0,3}'
const phone = String.raw`(?:\((?=\+?\d{2,4}\)))?(?:0\d\d(?:${between}\d){8}|(?:\+|00)(?:98(?: ?\(0\))?(?:${between}\d){10}|(?!98)\d{1,3}(?:${between}\d){6,12}))`
/** … of a bank account, of an amount, or of a bank card. */
const account = String.raw`\d\d(?: \d{4}){5} \d\d|0\d{3}(?: \d{4}){2}`
const thousands = String.raw`\d{1,3}(?: \d{3}){0,3} 000`
const unit = String.raw`[+×*/–-]?\p{Script=Latin}| [\p{Ll}X]`
const card = String.raw`[2-9]\d{3}(?:[ -]{1,3}\d{4}){3}(?!${unit})`
const isWhole = String.raw`(?![+–:/.-]?\d)`

/** Its last digit proves it: four other numbers are no card. */
function isCard(text: string): boolean {
  const digits = [...text.replace(/\D/g, '')].map(Number)
  const weighed = digits.map((digit, place) =>
    place % 2 === 1 ? digit : digit > 4 ? digit * 2 - 9 : digit * 2,
  )
  return weighed.reduce((sum, digit) => sum + digit, 0) % 10 === 0
}

const besidePersian = new RegExp(
  String.raw`(?<groups>(?:${phone}|${account}|${thousands}|(?<card>${card}))${isWhole})|(?<number>${joined})(?=(?<unit>${unit})?)|(?<sign>[#@])(?=\p{Script=Latin})|[\p{L}\p{M}]+`,
  'gu',
)
/** Persian digits stay with the Persian words before them. */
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
    for (const { 0: plain, index, groups } of normalizeNumericInput(line).matchAll(besidePersian)) {
      const text = line.slice(index, index + plain.length)
      if (!groups?.groups && !groups?.number && !groups?.sign) before = directionOf(plain)
      else if (before === 'ltr') continue
      else if (groups.unit || groups.sign) add(text, index, 'on')
      else if (/[+×*–-]/.test(plain) || (groups.card ? isCard(plain) : groups.groups))
        add(text, index, 'apart')
    }
  }
  return end < line.length ? [...parts, { text: line.slice(end) }] : parts
}
