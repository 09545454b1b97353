import EventOutlined from '@mui/icons-material/EventOutlined'
import { useState } from 'react'
import { expect, test } from 'vitest'
import { type Locator, page, userEvent } from 'vitest/browser'
import { reaction } from '@/platform/taps/pauses'
import { showView } from '@/presentation/shared/testing/show_view'
import { FlatWheelPicker } from './flat_wheel_picker'
import { showWheelPickerSheet } from './wheel_picker_sheet'

const selected = page.getByRole('option', { selected: true })

function Owner() {
  const [index, setIndex] = useState(7)
  return (
    <div style={{ height: 240 }}>
      <button type="button" onClick={() => setIndex(30)}>
        jump
      </button>
      <FlatWheelPicker
        label="Weight"
        selectedIndex={index}
        itemCount={40}
        labelBuilder={(each) => `${each} kg`}
        onSelectedItemChanged={setIndex}
      />
    </div>
  )
}

test('turns by keys, by notches of a mouse wheel, by a tap, and when the owner changes the index', async () => {
  showView(<Owner />)
  const wheel = page.getByRole('listbox', { name: 'Weight' })
  await expect.element(selected).toHaveTextContent('7 kg')

  wheel.element().focus()
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{PageDown}')
  await expect.element(selected).toHaveTextContent('14 kg')

  const notch = new WheelEvent('wheel', { deltaY: 100, cancelable: true, bubbles: true })
  wheel.element().dispatchEvent(notch)
  await expect.element(selected).toHaveTextContent('15 kg')

  await page.getByRole('option', { name: '13 kg' }).click()
  await expect.element(selected).toHaveTextContent('13 kg')

  await page.getByRole('button').click()
  await expect.element(selected).toHaveTextContent('30 kg')
  await expect.poll(() => Math.round(wheel.element().scrollTop)).toBe(30 * 48)
})

test('opens the sheet at the given value, and resolves with the value in the middle', async () => {
  const navigator = showView(null)
  const options = ['a', 'b', 'c'].map((value) => ({ value, label: value }))
  const sheet = { icon: EventOutlined, title: 'Letter', options }

  const chosen = showWheelPickerSheet(navigator, { ...sheet, selectedValue: 'b' })
  await expect.element(selected).toHaveTextContent('b')
  // The wheel is still turning when the user confirms.
  const press = (view: Locator) => view.element().dispatchEvent(new MouseEvent('click', { bubbles: true }))
  press(page.getByRole('option', { name: 'c' }))
  await Promise.resolve()
  press(page.getByRole('button'))
  expect(await chosen).toBe('c')

  const turned = showWheelPickerSheet(navigator, { ...sheet, selectedValue: 'a' })
  await expect.element(selected).toHaveTextContent('a')
  // A finger has turned the wheel, but the page gets the "scroll" event only with the next frame.
  const wheel = () => page.getByRole('listbox').element()
  const scrollTo = (top: number) => wheel().scrollTo({ top, behavior: 'instant' })
  const touch = (type: string) => wheel().dispatchEvent(new TouchEvent(type, { bubbles: true }))
  touch('touchstart')
  scrollTo(48)
  press(page.getByRole('button'))
  expect(await turned).toBe('b')

  const readOut = showWheelPickerSheet(navigator, { ...sheet, selectedValue: 'a' })
  await expect.element(selected).toHaveTextContent('a')
  touch('touchstart')
  scrollTo(48)
  touch('touchend')
  await new Promise((passed) => setTimeout(passed, 2 * reaction))
  // A screen reader scrolls the wheel on its way to the button.
  scrollTo(96)
  press(page.getByRole('button'))
  expect(await readOut).toBe('b')

  const dismissed = showWheelPickerSheet(navigator, { ...sheet, selectedValue: 'x', fallbackIndex: 17 })
  await expect.element(selected).toHaveTextContent('c')
  navigator.back()
  expect(await dismissed).toBeUndefined()
  expect(await showWheelPickerSheet(navigator, { ...sheet, options: [] })).toBeUndefined()
})
