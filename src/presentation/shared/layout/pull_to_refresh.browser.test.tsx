import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { showView } from '@/presentation/shared/testing/show_view'
import { PullToRefresh } from './pull_to_refresh'

test('refreshes the content once it is pulled far enough from its top', async () => {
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
  type Place = readonly [x: number, y: number]
  /** Simulates a quick finger on a slow phone: nothing renders while it moves. */
  const drag = (end: 'touchend' | 'touchcancel', ...way: Place[]) => {
    const send = (type: string, ...places: Place[]) => {
      const touchAt = ([clientX, clientY]: Place) =>
        new Touch({ identifier: 1, target: list, clientX, clientY })
      list.dispatchEvent(new TouchEvent(type, { touches: places.map(touchAt), bubbles: true }))
    }
    way.forEach((place, index) => {
      send(index === 0 ? 'touchstart' : 'touchmove', place)
    })
    send(end)
  }
  drag('touchend', [0, 100], [0, 150])
  drag('touchend', [0, 100], [0, 70], [0, 300])
  drag('touchend', [0, 100], [140, 100], [140, 300])
  drag('touchcancel', [0, 100], [0, 300])
  list.scrollTop = 10
  drag('touchend', [0, 100], [0, 300])
  list.scrollTop = 0
  expect(ends).toHaveLength(0)

  // Still a pull, because a thumb seldom moves straight at first.
  drag('touchend', [0, 100], [12, 97], [20, 300])
  await expect.element(page.getByRole('progressbar')).toBeVisible()
  drag('touchend', [0, 100], [0, 300])
  expect(ends).toHaveLength(1)
  ends[0]?.()
  await expect.element(page.getByRole('progressbar')).not.toBeInTheDocument()
})
