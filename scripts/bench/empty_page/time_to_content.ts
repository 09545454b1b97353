import type { Phone } from '../../../tests/phone/phone'

export async function slowDown({ page }: Phone): Promise<void> {
  const tools = await page.context().newCDPSession(page)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
}

/** Milliseconds from the start of a page until its largest content is there, on a processor four times slower. */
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
