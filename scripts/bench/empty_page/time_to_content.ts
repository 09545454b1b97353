import type { Phone } from '../../../tests/phone/phone'

export async function slowDown({ page }: Phone): Promise<void> {
  const tools = await page.context().newCDPSession(page)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
}

/**
 * Like `BareBrowser.timeToContent`, but includes the work of the testing tools. For comparison with other measurements
 * on a `Phone`.
 */
export async function timeToContent(phone: Phone): Promise<number> {
  await slowDown(phone)
  await phone.open()
  await phone.settle()
  return phone.page.evaluate(
    () =>
      new Promise<number>((found) => {
        new PerformanceObserver((list) => found(list.getEntries().at(-1)?.startTime ?? Number.NaN)).observe({
          type: 'largest-contentful-paint',
          buffered: true,
        })
      }),
  )
}
