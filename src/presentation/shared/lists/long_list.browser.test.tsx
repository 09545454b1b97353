import { useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { fingerClick } from '@/platform/taps/test/finger_click'
import { showView } from '@/presentation/shared/testing/show_view'
import { LongList, moveUnderThumb } from './long_list'

function Letters() {
  const [letters, setLetters] = useState(['a', 'b', 'c', 'd'])
  const moveDown = (letter: string) =>
    setLetters((all) => {
      const from = all.indexOf(letter)
      const next = all[from + 1]
      return next ? all.with(from, next).with(from + 1, letter) : all
    })
  return (
    <LongList items={letters} keyOf={(letter) => letter}>
      {(letter) => (
        <button type="button" onClick={(tap) => moveUnderThumb(tap, () => moveDown(letter))}>
          {letter}
        </button>
      )}
    </LongList>
  )
}

test('moves the same row with each quick tap at one place, even where the list cannot scroll along', async () => {
  showView(<Letters />)
  const first = page.getByRole('button', { name: 'a' })
  await expect.element(first).toBeVisible()
  const { x, y } = first.element().getBoundingClientRect()
  const place = { clientX: x + 5, clientY: y + 5 }
  const order = () =>
    [...document.querySelectorAll('button')]
      .sort((one, other) => one.getBoundingClientRect().y - other.getBoundingClientRect().y)
      .map(({ textContent }) => textContent)
      .join('')
  for (let tap = 0; tap < 4; tap++) {
    const touched = document.elementFromPoint(place.clientX, place.clientY)
    touched?.dispatchEvent(fingerClick(place))
  }
  await expect.poll(order).toBe('bcda')
})
