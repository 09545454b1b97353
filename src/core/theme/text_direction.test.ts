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
  ['کارت: 6037 9917 1234 5678', ['6037 9917 1234 5678']],
  ['زنگ بزن: +98 912 1234567', ['+98 912 1234567']],
  ['تلفن:۰۲۱-۸۸۷۷ ۶۶۵۵، داخلی ۱۲', ['۰۲۱-۸۸۷۷ ۶۶۵۵', '۱۲']],
  ['وزنه‌ها 100 110 120 130', ['100', '110', '120', '130']],
  ['تمرین دویدن: 1000 800 600 400 متر', ['1000', '800', '600', '400']],
  ['دویدن 5000 4000 3000 2000 متر', ['5000', '4000', '3000', '2000']],
  ['تمپو 3-1-2-0، ۴×۱۰، +2.5 کیلو', ['3-1-2-0', '۴×۱۰', '+2.5']],
  ['قیمت 1,200,000 تومان تا 1404/07/30', ['1,200,000', '1404/07/30']],
  ['See you شنبه at 10:30: 100 90 80', ['10:30', '100 90 80']],
  ['Week 2 پا: 3x12 با 80kg', ['3x12', '80kg']],
  ['See you at 10:30: 100 90 80', []],
])('finds the numbers of "%s"', (text, numbers) => {
  const parts = splitNumbers(text, readLines(text)[0]?.direction)
  expect(parts.filter((_, index) => index % 2 === 1)).toEqual(numbers)
})
