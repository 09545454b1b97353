import { expect, it } from 'vitest'
import { directionOf, inOneLine, withDirections } from './text_direction'

it.each([
  ['3x12 اسکوات با 80kg', 'rtl'],
  ['Hebrew: שלום', 'rtl'],
  ['Squat ۳×۱۲، done', 'ltr'],
  ['۱۲:۳۰', undefined],
])('"%s" runs %s', (text, direction) => expect(directionOf(text)).toBe(direction))

/** Marks become visible: ">" and "<" begin a direction, brackets stand around what runs by itself. */
const visible = (text: string) =>
  text.replace(
    /[\u200E\u200F\u2066\u2067\u2069]/g,
    (mark) => '<>[{]'['\u200E\u200F\u2066\u2067\u2069'.indexOf(mark)] ?? '',
  )

it.each([
  ['اسکوات 3x12\nSquat 3x12', 'اسکوات 3x12\nSquat 3x12'],
  ['Monday:\nTRX کششی\n12:30\nRest', 'Monday:\n>TRX کششی\n>12:30\nRest'],
  ['🇮🇷 ایران', '>🇮🇷 ایران'],
  ['12:30\nجلسه', '>12:30\nجلسه'],
  ['6037 9917 1234 5678', '6037 9917 1234 5678'],
  ['کارت:\n6037 9917 1234 5678', 'کارت:\n>[6037 9917 1234 5678]'],
  ['زنگ بزن: +98 912 345 6789', 'زنگ بزن: [+98 912 345 6789]'],
  ['وزنه‌ها 100 110 120 130', 'وزنه‌ها 100 110 120 130'],
])('marks what the browser would let run the wrong way in "%s"', (text, marked) => {
  expect(visible(withDirections(text))).toBe(marked)
})

it.each([
  ['3x12 اسکوات', '>3x12 اسکوات'],
  ['1. Squat 3x12\n2. پرس سینه', '<[1. Squat 3x12] {>2. پرس سینه]'],
  ['موفق باشی\nLeg day: 5x5', '>{موفق باشی] [Leg day: 5x5]'],
])('keeps the lines of "%s" apart in one', (text, marked) => expect(visible(inOneLine(text))).toBe(marked))
