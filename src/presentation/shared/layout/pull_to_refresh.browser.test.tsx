import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { showView } from '@/presentation/shared/testing/show_view'
import { PullToRefresh } from './pull_to_refresh'

test('content is refreshed once it is pulled far enough from its top', async () => {
  const ends: (() => void)[] = []
  showView(
    <PullToRefresh onRefresh={() => new Promise<void>((end) => ends.push(end))}>
      <div data-testid="list" style={{ height: 300, overflow: 'auto' }}>
        <div style={{ height: 1000 }}>text</div>
      </div>
    </PullToRefresh>,
  )
  await expect.element(page.getByText('text')).toBeVisible()
  const list = page.getByTestId('list').element()
  let slant = 0
  const drag = async (...way: number[]) => {
    const send = (type: string, clientY?: number) => {
      const place = { clientX: slant * (clientY ?? 0), clientY }
      const touches = clientY === undefined ? [] : [new Touch({ identifier: 1, target: list, ...place })]
      list.dispatchEvent(new TouchEvent(type, { touches, bubbles: true }))
    }
    way.forEach((clientY, index) => {
      send(index === 0 ? 'touchstart' : 'touchmove', clientY)
    })
    await new Promise(requestAnimationFrame)
    send('touchend')
  }
  await drag(100, 150)
  await drag(100, 80, 300)
  slant = 2
  await drag(100, 300)
  slant = 0
  list.scrollTop = 10
  await drag(100, 300)
  list.scrollTop = 0
  expect(ends).toHaveLength(0)

  await drag(100, 300)
  await expect.element(page.getByRole('progressbar')).toBeVisible()
  await drag(100, 300)
  expect(ends).toHaveLength(1)
  ends[0]?.()
  await expect.element(page.getByRole('progressbar')).not.toBeInTheDocument()
})
