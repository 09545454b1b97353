import { type ReactNode, useState } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { AppNavigator } from '../navigation/navigator'
import { NavigatorView } from '../navigation/navigator_view'
import { refuseBlindTaps } from './refuse_blind_taps'

let end = () => {}
beforeEach(() => {
  end = refuseBlindTaps()
})
afterEach(() => end())

function show(view: ReactNode) {
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(view)
  const endTaps = end
  end = () => {
    endTaps()
    root.unmount()
  }
}

interface Pressed {
  /** What was pressed so far. */
  pressed: readonly string[]
  press: (name: string) => void
}

test.each<[what: string, View: (pressed: Pressed) => ReactNode, expected: string[]]>([
  [
    'a row that goes',
    ({ pressed, press }) =>
      ['Sara', 'Arash', 'Kaveh']
        .filter((name) => !pressed.includes(name))
        .map((name) => (
          <button
            type="button"
            key={name}
            data-tap={name}
            onClick={() => press(name)}
            style={{ display: 'block' }}
          >
            Accept
          </button>
        )),
    ['Sara'],
  ],
  [
    'a button that gets other words',
    ({ pressed, press }) => {
      const words = pressed.length === 0 ? 'Check' : 'Pay'
      return (
        <button type="button" onClick={() => press(words)}>
          {words}
        </button>
      )
    },
    ['Check'],
  ],
  [
    'a button that leads through several steps',
    ({ pressed: { length }, press }) => (
      <button type="button" data-tap={length} onClick={() => press(`step ${length}`)}>
        Continue
      </button>
    ),
    ['step 0'],
  ],
  [
    'a button of the next page that does the same',
    ({ pressed: { length }, press }) => (
      <button type="button" key={length} onClick={() => press('back')}>
        Back
      </button>
    ),
    ['back', 'back'],
  ],
  [
    'a button that counts',
    ({ pressed, press }) => (
      <button type="button" onClick={() => press('more')}>
        {pressed.length} sets
      </button>
    ),
    ['more', 'more'],
  ],
  [
    'the words of a checkbox',
    ({ press }) => (
      <label>
        <input type="checkbox" onChange={({ target }) => press(String(target.checked))} />
        Weekly
      </label>
    ),
    ['true', 'false'],
  ],
])('a double tap on %s', async (_, View, expected) => {
  let pressed: readonly string[] = []
  function Page() {
    const [known, setKnown] = useState(pressed)
    const press = (name: string) => {
      pressed = [...pressed, name]
      setKnown(pressed)
    }
    return <View pressed={known} press={press} />
  }
  show(<Page />)
  await page.getByText(/\w/).first().dblClick()
  expect(pressed).toEqual(expected)
})

test('a button whose words change when the answer comes does not take a tap at that moment', async () => {
  const pressed: string[] = []
  function Payment() {
    const [words, setWords] = useState('Check')
    return (
      <button
        type="button"
        onPointerDown={() => pressed.length === 1 && setWords('Pay')}
        onClick={() => pressed.push(words)}
      >
        {words}
      </button>
    )
  }
  show(<Payment />)
  const pause = () => new Promise((passed) => setTimeout(passed, 500))
  await page.getByRole('button').click()
  await pause()
  await page.getByRole('button').click()
  expect(pressed).toEqual(['Check'])
  await pause()
  await page.getByRole('button').click()
  expect(pressed).toEqual(['Check', 'Pay'])
})

test('quick taps on neighbours press both', async () => {
  const pressed: string[] = []
  const star = (name: string) => (
    <button type="button" onClick={() => pressed.push(name)} style={{ width: 20, padding: 0 }}>
      {name}
    </button>
  )
  show([star('4'), star('5')])
  for (const name of ['4', '5']) await page.getByRole('button', { name }).click()
  expect(pressed).toEqual(['4', '5'])
})

test.each(['dialog', 'sheet'] as const)(
  'a double tap opens a %s, a tap beside it closes it',
  async (kind) => {
    const navigator = new AppNavigator()
    const open = () => navigator.push(() => <p>question</p>, { kind })
    const home = (
      <button type="button" onClick={open}>
        open
      </button>
    )
    show(<NavigatorView navigator={navigator} home={home} />)
    await page.getByRole('button').dblClick({ position: { x: 1, y: 1 } })
    await expect.element(page.getByText('question')).toBeVisible()
    expect(navigator.openRoutes).toHaveLength(1)
    await page.elementLocator(document.body).click({ position: { x: 400, y: 1 } })
    expect(navigator.openRoutes).toHaveLength(0)
  },
)
