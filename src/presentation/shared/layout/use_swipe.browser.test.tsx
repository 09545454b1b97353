import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { showView } from '@/presentation/shared/testing/show_view'
import { HorizontalScrollIndicator } from './horizontal_scroll_indicator'
import { useSwipe } from './use_swipe'

function Page({ onSwipe }: { onSwipe: (step: 1 | -1) => void }) {
  return (
    <div {...useSwipe(onSwipe)} style={{ width: 200 }}>
      <HorizontalScrollIndicator>
        <div style={{ width: 500 }}>chips</div>
      </HorizontalScrollIndicator>
      <p>text</p>
    </div>
  )
}

test('ignores a swipe that scrolls a row sideways', async () => {
  const onSwipe = vi.fn()
  showView(<Page onSwipe={onSwipe} />)
  await expect.element(page.getByText('text')).toBeVisible()
  const swipe = (words: string) => {
    const target = page.getByText(words).element()
    const finger = (clientX: number) => [new Touch({ identifier: 1, target, clientX, clientY: 5 })]
    target.dispatchEvent(new TouchEvent('touchstart', { touches: finger(190), bubbles: true }))
    target.dispatchEvent(new TouchEvent('touchend', { changedTouches: finger(20), bubbles: true }))
  }
  swipe('chips')
  expect(onSwipe).not.toHaveBeenCalled()
  swipe('text')
  expect(onSwipe).toHaveBeenCalledOnce()
})
