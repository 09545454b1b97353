import type { FrameLocator, Page } from 'playwright-core'

/** People do not tap before they see what has come. The application says how long that takes them. */
export const seeFirst = (page: Page, view: Page | FrameLocator = page) =>
  page.addLocatorHandler(view.locator('body[data-taps] .page-stack').first(), async () => {})
