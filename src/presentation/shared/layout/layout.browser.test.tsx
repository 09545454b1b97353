import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { useClose } from '@/platform/navigation/navigator_view'
import { showDrawerSelectionPanel } from '@/presentation/shared/drawer/drawer_selection_panel'
import { showView } from '@/presentation/shared/testing/show_view'
import { HorizontalScrollIndicator } from './horizontal_scroll_indicator'
import { LazyIndexedStack } from './lazy_indexed_stack'

function Tabs({ onBuild }: { onBuild: (name: string) => void }) {
  const [index, setIndex] = useState(1)
  const pages = ['chats', 'explore', 'settings'].map((name) => () => {
    onBuild(name)
    return <input aria-label={name} />
  })
  return (
    <>
      <button type="button" onClick={() => setIndex(index === 1 ? 0 : 1)}>
        switch
      </button>
      <div style={{ height: 100 }}>
        <LazyIndexedStack index={index} pages={pages} />
      </div>
    </>
  )
}

test('creates a page when it is first shown, and keeps what was typed there', async () => {
  const built = vi.fn()
  const navigator = showView(<Tabs onBuild={built} />)
  const change = page.getByRole('button', { name: 'switch' })
  const explore = page.getByRole('textbox', { name: 'explore' })
  await explore.fill('coach')
  expect(new Set(built.mock.calls.flat())).toEqual(new Set(['explore']))
  await change.click()
  await expect.element(page.getByRole('textbox', { name: 'chats' })).toBeVisible()
  await expect.element(explore).not.toBeInTheDocument()
  await change.click()
  await expect.element(explore).toHaveValue('coach')
  expect(built).not.toHaveBeenCalledWith('settings')
  // A page is also hidden while another one covers it.
  navigator.push(() => null)
  await expect.element(page.getByLabelText('explore')).not.toBeVisible()
})

test.each([
  { language: 'en', end: 750 },
  { language: 'fa', end: -750 },
] as const)('shows how far a row is scrolled, up to its end ($language)', async ({ language, end }) => {
  showView(
    <div style={{ width: 250 }}>
      <HorizontalScrollIndicator>
        <div data-testid="row" style={{ width: 1000, height: 40 }} />
      </HorizontalScrollIndicator>
    </div>,
    language,
  )
  const track = page.getByTestId('horizontal-scroll-indicator')
  const thumb = page.getByTestId('horizontal-scroll-thumb')
  const box = (locator: typeof thumb) => locator.element().getBoundingClientRect()
  await expect.element(thumb).toBeInTheDocument()
  expect(box(thumb).width).toBeCloseTo(62.5)
  const [first, last] = language === 'en' ? (['left', 'right'] as const) : (['right', 'left'] as const)
  expect(box(thumb)[first]).toBeCloseTo(box(track)[first])
  page.getByTestId('row').element().parentElement?.parentElement?.scrollTo({ left: end })
  await expect.poll(() => box(thumb)[last]).toBeCloseTo(box(track)[last])
})

function Choice() {
  const close = useClose<string>()
  return (
    <button type="button" onClick={() => close('Sara')}>
      Sara
    </button>
  )
}

test('resolves with the choice that was made in a panel, and with undefined when the panel is dismissed', async () => {
  const navigator = showView(<button type="button">accounts</button>)
  const anchor = page.getByRole('button', { name: 'accounts' })
  await expect.element(anchor).toBeVisible()
  const open = () =>
    showDrawerSelectionPanel<string>(navigator, {
      anchor: anchor.element(),
      title: 'Accounts',
      build: () => <Choice />,
    })

  const chosen = open()
  const panel = page.getByRole('dialog', { name: 'Accounts' })
  await expect.poll(() => panel.element().getBoundingClientRect().width).toBe(280)
  await page.getByRole('button', { name: 'Sara' }).click()
  expect(await chosen).toBe('Sara')
  await expect.element(panel).not.toBeInTheDocument()

  const dismissed = open()
  await expect.element(panel).toBeVisible()
  navigator.back()
  expect(await dismissed).toBeUndefined()
})
