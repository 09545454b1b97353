import { Component, type ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, it, vi } from 'vitest'
import { page } from 'vitest/browser'
import { lazyViews } from './lazy_view'

class Retry extends Component<{ children: ReactNode }> {
  override state = { failed: false }

  static getDerivedStateFromError() {
    return { failed: true }
  }

  override render() {
    if (!this.state.failed) return this.props.children
    return (
      <button type="button" onClick={() => this.setState({ failed: false })}>
        retry
      </button>
    )
  }
}

it('throws if the code cannot be loaded, and loads it when the user tries again', async () => {
  const load = vi.fn(async () => ({ text: 'loaded' }))
  load.mockRejectedValueOnce(new Error('offline'))
  const show = lazyViews(load)
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(<Retry>{show(({ text }) => text)}</Retry>)
  await page.getByRole('button', { name: 'retry' }).click()
  await expect.element(page.getByText('loaded')).toBeVisible()
  expect(load).toHaveBeenCalledTimes(2)
  root.unmount()
})
