import { normalizeNumericInput } from '@/core/formats/numeric_input'
import { counted, type Direction, directionOf } from './text_direction'

export interface WrittenPart {
  readonly text: string
  /**
   * How a number has to be marked to keep its order beside Persian words: `apart` from the text around it, or `on` with
   * the English text that follows.
   */
  readonly runs?: 'apart' | 'on'
}

/**
 * Numbers such as "4×10", "3-1-X-0", "+2.5", "60kg" and "85 → 78". Beside Persian words, the browser would show their
 * parts in reverse order.
 */
const amount = String.raw`\d+(?:[.,:/'٬،]\d+)*`
const measured = String.raw`${amount}(?:/?\p{Script=Latin}+(?:/\p{Script=Latin}+)*(?![\p{L}\d@]|[._-]\p{L}))?`
const between = String.raw`(?: ?(?:[×*xX→]|➡\uFE0F?|->) ?|[+_~ـ/–—-])`
const joined = String.raw`(?:\+|(?<![^\s(])-)?${measured}(?:${between}(?:${measured}|X))*`
const unit = String.raw`(?: (?:[Kk][gm]|lbs?|m?g|[cm]?m|ml|min|sec|s|k?cal|bpm|reps|sets)(?:/\p{Ll}+)?(?![\p{L}\d@]|[._-]\p{L}| \p{Script=Latin}))?`
/** What may stand between the digits of a phone number, which can be Iranian or foreign. */
const gap = '[ ()_ـ./–-]{0,3}'
const phone = String.raw`(?:\((?=\+?\d{2,4}\)))?(?:(?:0|(?:\+|00)98(?: ?\(0\))?${gap})(?:${gap}\d){10}(?:[/-]\d\d?(?!\d))?|\+(?!98)\d{1,3}(?:${gap}\d){7,10}\d)`
/** Bank accounts, amounts with spaces between the thousands, and bank cards. */
const account = String.raw`(?:IR ?)?\d\d(?: \d{4}){5} \d\d|0\d\d+(?: \d{3,})+`
const thousands = String.raw`\d{1,4}(?: \d{3}){0,2}?(?: 000)+`
const card = String.raw`(?!(?:\d{3}0 ?){4})(?:[56]\d|99)\d\d(?:[ _ـ./-]{1,3}\d{4}){3}`

/** Checks the last digit of a card number (Luhn algorithm), because four groups of digits can also be other numbers. */
function isCard(text: string): boolean {
  const weighed = [...text.replace(/\D/g, '')].map((digit, place) =>
    Number(place % 2 === 0 ? '0246813579'.charAt(Number(digit)) : digit),
  )
  return weighed.reduce((sum, digit) => sum + digit) % 10 === 0
}

const numbersAndWords = new RegExp(
  String.raw`(?<whole>(?:${phone}|${account}|${thousands}|(?<card>${card}))(?!:?\d))|(?<number>${joined}${unit})(?=(?<counted>${counted})?(?<runsOn>[+×*/–-]?\p{Script=Latin}| [\p{Ll}X])?)|(?<sign>[#@])(?=\p{Script=Latin})|\p{Script=Latin}[\p{Script=Latin}\p{M}\d]*|[\p{L}\p{M}]+`,
  'gu',
)

/**
 * Matches numbers without signs and units. These usually need no mark: the browser keeps the order of the digits in
 * each, and shows several numbers in the direction of the words around them.
 */
const bare = /^[\d.,:/٬، ]+$/

/** Splits a line into the numbers and signs that need a mark to keep their order, and the text between them. */
export function splitNumbers(line: string, direction: Direction | undefined): WrittenPart[] {
  if (direction === 'ltr' && directionOf(line) === 'ltr') return [{ text: line }]
  const parts: WrittenPart[] = []
  let end = 0
  const add = (index: number, length: number, runs: WrittenPart['runs']) => {
    if (index > end) parts.push({ text: line.slice(end, index) })
    end = index + length
    parts.push({ text: line.slice(index, end), runs })
  }
  // The direction of the last word. After an English word, as in "Week 2", a number needs no mark, unless a Persian
  // unit follows it.
  let before: Direction | undefined
  for (const { 0: text, index, groups = {} } of normalizeNumericInput(line).matchAll(numbersAndWords)) {
    const { whole, card, number, counted, sign, runsOn } = groups
    if (!whole && !number && !sign) before = directionOf(text)
    else if (before === 'ltr' && !counted) continue
    else if (runsOn || sign) add(index, text.length, 'on')
    else {
      const isOne = whole && (!card || isCard(card))
      // In an English line, a number in Persian digits belongs to the Persian words before it, other numbers do not.
      const isEnglish = direction === 'ltr' && line.startsWith(text, index)
      if (isOne || isEnglish || before === 'ltr' || !bare.test(text)) add(index, text.length, 'apart')
    }
  }
  return end < line.length ? [...parts, { text: line.slice(end) }] : parts
}
