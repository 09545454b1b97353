import { expect, it } from 'vitest'
import { directionOf, readLines } from './text_direction'

it.each([
  ['3x12 اسکوات با 80kg', 'rtl'],
  ['Hebrew: שלום', 'rtl'],
  ['Squat ۳×۱۲، done', 'ltr'],
  ['۱۲:۳۰', undefined],
])('a field with "%s" has the direction %s', (text, direction) => expect(directionOf(text)).toBe(direction))

it.each([
  ['Great session! See you شنبه at 10:30.', 'ltr'],
  ['Bench press رو امروز نزن', 'rtl'],
  ['TRX کششی', 'rtl'],
  ['سارا did it, well done', 'rtl'],
  ['3x12 80kg https://example.com/squat @sara_1 اسکوات', 'rtl'],
  ['Monday:\nTRX کششی\n12:30\nRest', 'ltr rtl rtl ltr'],
  ['12:30\nجلسه', 'rtl rtl'],
  ['Seated cable row ۴ ست ۱۲ تایی', 'rtl'],
  ['Pay me ۵۰۰ هزار تومان please', 'ltr'],
  ['Thanks coach, I lost 3 کیلو', 'ltr'],
  ['12:30', ''],
])('the lines of "%s" have the directions %s', (text, directions) => {
  expect(
    readLines(text)
      .map(({ direction }) => direction)
      .join(' '),
  ).toBe(directions)
})

it('reads even a very long word quickly', () => {
  expect(readLines(`ب${'-'.repeat(50_000)}1`)).toHaveLength(1)
}, 5000)
