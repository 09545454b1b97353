import { expect, it } from 'vitest'
import { directionOf, withDirections } from './text_direction'

it.each([
  ['3x12 اسکوات با 80kg', 'rtl'],
  ['Hebrew: שלום', 'rtl'],
  ['Squat ۳×۱۲، done', 'ltr'],
  ['۱۲:۳۰', undefined],
])('"%s" runs %s', (text, direction) => expect(directionOf(text)).toBe(direction))

it.each([
  ['اسکوات 3x12\nSquat 3x12', 'اسکوات 3x12\nSquat 3x12'],
  ['Monday:\nTRX کششی\n12:30\nRest', 'Monday:\n>TRX کششی\n>12:30\nRest'],
  ['🇮🇷 ایران', '>🇮🇷 ایران'],
  ['12:30\nجلسه', '>12:30\nجلسه'],
  ['6037 9917 1234 5678', '6037 9917 1234 5678'],
])('marks the lines of "%s" that the browser would begin on the wrong side', (text, marked) => {
  expect(withDirections(text).replaceAll('\u200F', '>')).toBe(marked)
})
