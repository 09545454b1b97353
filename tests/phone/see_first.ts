import type { FrameLocator, Page } from 'playwright-core'

/**
 * Makes a test wait, before it taps an element, until people would have seen what has changed on the page. The
 * application marks this time with `data-taps`, and a locator handler delays taps until the mark is gone.
 */
export async function seeFirst(page: Page, view: Page | FrameLocator = page) {
  const wait = view.locator('body[data-taps] .page-stack')
  // Removes an earlier handler, because tests of views share their page.
  await page.removeLocatorHandler(wait)
  await page.addLocatorHandler(wait, async () => {})
}
