import { expect, it } from 'vitest'
import { directionOf, readLines, splitNumbers } from './text_direction'

it.each([
  ['3x12 اسکوات با 80kg', 'rtl'],
  ['Hebrew: שלום', 'rtl'],
  ['Squat ۳×۱۲، done', 'ltr'],
  ['۱۲:۳۰', undefined],
])('a field with "%s" runs %s', (text, direction) => expect(directionOf(text)).toBe(direction))

it.each([
  ['Great session! See you شنبه at 10:30.', 'ltr'],
  ['Bench press رو امروز نزن', 'rtl'],
  ['TRX کششی', 'rtl'],
  ['سارا did it, well done', 'rtl'],
  ['3x12 80kg https://example.com/squat @sara_1 اسکوات', 'rtl'],
  ['Monday:\nTRX کششی\n12:30\nRest', 'ltr rtl rtl ltr'],
  ['12:30\nجلسه', 'rtl rtl'],
  ['12:30', ''],
])('the lines of "%s" run %s', (text, directions) => {
  expect(
    readLines(text)
      .map(({ direction }) => direction)
      .join(' '),
  ).toBe(directions)
})

it.each([
  ['کارت: 6037 9917 1234 5678', 'کارت: [6037 9917 1234 5678]'],
  ['زنگ بزن: +98 912 1234567', 'زنگ بزن: [+98 912 1234567]'],
  ['تلفن:۰۲۱-۸۸۷۷ ۶۶۵۵، داخلی ۱۲', 'تلفن:[۰۲۱-۸۸۷۷ ۶۶۵۵]، داخلی ۱۲'],
  ['وزنه‌ها 100 110 120 130', 'وزنه‌ها 100 110 120 130'],
  ['تمرین دویدن: 1000 800 600 400 متر', 'تمرین دویدن: 1000 800 600 400 متر'],
  ['دویدن 5000 4000 3000 2000 متر', 'دویدن 5000 4000 3000 2000 متر'],
  ['کالری ۲۰۰۰ ۱۸۰۰ ۱۵۰۰', 'کالری ۲۰۰۰ ۱۸۰۰ ۱۵۰۰'],
  ['قیمت 1,200,000 تومان', 'قیمت 1,200,000 تومان'],
  ['See you شنبه at 10:30: 100 90 80', 'See you شنبه at [10:30]: [100 90 80]'],
])('finds what keeps its order in "%s"', (text, found) => {
  const [line] = readLines(text)
  const parts = splitNumbers(text, line?.direction)
  expect(parts.map((part, index) => (index % 2 === 0 ? part : `[${part}]`)).join('')).toBe(found)
})
