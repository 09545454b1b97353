import { expect, test, vi } from 'vitest'
import { showView } from '@/presentation/shared/testing/show_view'
import { WrittenText } from './written_text'

/** Returns the words in the order in which they are seen, from left to right, line by line. */
function readFromLeft(element: Element): string {
  const lines = new Map<number, [left: number, sign: string][]>()
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT)
  const range = document.createRange()
  while (texts.nextNode())
    for (const { 0: sign, index } of (texts.currentNode.textContent ?? '').matchAll(/[^\n]/g)) {
      range.setStart(texts.currentNode, index)
      range.setEnd(texts.currentNode, index + 1)
      const { left, bottom } = range.getBoundingClientRect()
      lines.set(bottom, [...(lines.get(bottom) ?? []), [left, sign]])
    }
  return [...lines.values()]
    .map((signs) => signs.sort(([one], [other]) => one - other).map(([, sign]) => sign))
    .map((signs) => signs.join('').replace(/[ء-ی]+/g, (word) => [...word].reverse().join('')))
    .join('\n')
}

test.each([
  ['دو: 1000 800 600 متر', 'متر 600 800 1000 :دو'],
  ['زنگ: +98 912 1234567', '+98 912 1234567 :زنگ'],
  ['0912 345 6789', '0912 345 6789'],
  ['تمپو 3-1-2-0، ست 4×10', '4×10 ست ،3-1-2-0 تمپو'],
  ['Week 2 پا: پرس 80kg، ست 3x12', '3x12 ست ،80kg پرس :پا Week 2'],
  ['3x12 اسکوات', 'اسکوات 3x12'],
  ['See you شنبه at 10:30.', 'See you شنبه at 10:30.'],
  ['Squat سنگین 3 x 12, then پرس 100 90 kg', 'Squat سنگین 3 x 12, then پرس 100 90 kg'],
  ['پا:\nTRX کششی\n12:30\nRest', ':پا\nکششی TRX\n12:30\nRest'],
])('shows "%s" as "%s", and keeps the text as it was typed', async (text, seen) => {
  showView(<WrittenText>{text}</WrittenText>, 'fa')
  const element = await vi.waitUntil(() => document.querySelector('[dir="auto"]'))
  expect(readFromLeft(element)).toBe(seen)
  expect(element.textContent).toBe(text)
})

test('shows all of an English line that begins with an emoji', async () => {
  showView(<WrittenText sx={{ width: 'fit-content' }}>👏 Great job</WrittenText>, 'fa')
  const element = await vi.waitUntil(() => document.querySelector('[dir="auto"]'))
  await document.fonts.ready
  expect(element.getBoundingClientRect().width).toBeGreaterThan(50)
})
