import { afterEach, expect, it, vi } from 'vitest'
import { PageLifecycle } from './page_lifecycle'

afterEach(() => vi.restoreAllMocks())

it('reports once that the page is hidden, and once that it is visible again', () => {
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('visible')
  const lifecycle = new PageLifecycle()
  const seen: string[] = []
  lifecycle.hidden$.subscribe(() => seen.push(`hidden ${lifecycle.isVisible}`))
  lifecycle.resumed$.subscribe(() => seen.push(`resumed ${lifecycle.isVisible}`))

  dispatchEvent(new Event('pageshow'))
  visibility.mockReturnValue('hidden')
  document.dispatchEvent(new Event('visibilitychange'))
  dispatchEvent(new Event('pagehide'))
  visibility.mockReturnValue('visible')
  dispatchEvent(new Event('pageshow'))
  document.dispatchEvent(new Event('visibilitychange'))

  expect(seen).toEqual(['hidden false', 'resumed true'])
})
