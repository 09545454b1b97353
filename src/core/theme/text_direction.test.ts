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

it('reads any text at once', () => {
  expect(readLines(`ب${'-'.repeat(50_000)}1`)).toHaveLength(1)
}, 5000)

/** Brackets stand around what runs apart, and ">" before what runs on with the English after it. */
const told = (text: string) =>
  splitNumbers(text, readLines(text)[0]?.direction)
    .map(({ text, runs }) => (runs === 'apart' ? `[${text}]` : runs === 'on' ? `>${text}` : text))
    .join('')

it.each([
  'کارت: [6037 9975 9974 0009]',
  'کارت [6280 2395 7585 6655]، حساب [0102 6800 2081]',
  'کالری 2150 2210 1980 2305 در هفته',
  'زنگ بزن [0098 912 345 6789] یا [+98 (0)912 345 6789] 18 بار',
  'آلمان: [+49 151 3621 0552]، [+49 151 23456789]',
  'قیمت [1 200 000] تومان',
  'تمپو >3/1/X/0',
  'کارت [6037-9912-3456-7890] 500 هزار',
  'شبا [82 0540 1026 8002 0817 9090 02]',
  'زنگ بزن: [+98 912 1234567] 18:00',
  'تلفن:[۰۲۱-۸۸۷۷ ۶۶۵۵]، داخلی ۱۲',
  'تلفن [(021) 8877 6655] [0912 - 123 - 4567] 1404/07/30',
  'موبایل ([0912 123 4567])، داخلی [021-88776655-7]',
  'وزنه‌ها 100 110 120 130، یعنی [-3] کیلو',
  'تمرین دویدن: 1000 800 600 400 متر',
  'دویدن 5000 4000 3000 2000 متر',
  'دویدن 5000 4000 3000 >2000m',
  'تمپو [3-1-2-0]، [۴×۱۰]، [4 × 10]، [20+10+5]، [+2.5] کیلو',
  'قیمت ۱،۲۰۰،۰۰۰ تومان تا 1404/07/30',
  'پرس >60kg 70kg 12-10-8 0912 123 4567',
  'پرس >60 kg 70 kg، بعد 80',
  '>3 x 12 اسکوات، تمپو >3-1-X-0',
  'هفته 2 Day 3: پا',
  '>#legday امروز',
  'ایمیل >1370reza@gmail.com',
  'Week 2 پا: >3x12 با [8-10] تکرار',
  'See you شنبه at [10:30]: [100 90kg 80]',
  'See you at 10:30: 100 90 80',
  'Your coach has written "هفته ۲" for you.',
])('tells the browser what keeps its order in "%s"', (text) => {
  expect(told(text.replaceAll(/[[\]>]/g, ''))).toBe(text)
})
