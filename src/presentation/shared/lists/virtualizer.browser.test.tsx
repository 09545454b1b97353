import { expect, it } from 'vitest'
import { showView } from '@/presentation/shared/testing/show_view'
import { Virtualizer } from './virtualizer'

it('lets the user tap a row right after scrolling', async () => {
  showView(
    <div data-testid="list" style={{ position: 'fixed', inset: 0, overflow: 'auto' }}>
      <Virtualizer data={Array.from({ length: 100 }, (_, row) => `row ${row}`)}>
        {(row) => (
          <button key={row} type="button" style={{ display: 'block', width: '100%', height: 100 }}>
            {row}
          </button>
        )}
      </Virtualizer>
    </div>,
  )
  const touched = () => document.elementFromPoint(50, 150)?.textContent
  await expect.poll(touched).toBe('row 1')
  document.querySelector('[data-testid=list]')?.scrollTo(0, 300)
  // The library gets the "scroll" event with the next frame, and then waits 150 ms for the end of the scrolling.
  await new Promise((heard) => requestAnimationFrame(() => requestAnimationFrame(heard)))
  expect(touched()).toBe('row 4')
})
