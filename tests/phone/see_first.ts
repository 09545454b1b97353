import type { FrameLocator, Page } from 'playwright-core'

/**
 * People do not tap before they see what has come, and the application says how long that takes them. A handler for what
 * is in the way has every tap wait until that has gone.
 */
export async function seeFirst(page: Page, view: Page | FrameLocator = page) {
  const wait = view.locator('body[data-taps] .page-stack')
  // Tests of views share their page.
  await page.removeLocatorHandler(wait)
  await page.addLocatorHandler(wait, async () => {})
}
