// How long a slow phone takes to show the first screen, against a page that has only the view library.
import { type Browser, chromium } from 'playwright-core'
import { buildClient } from '../../tests/phone/build_client'
import { Phone } from '../../tests/phone/phone'
import { type ServedClient, serveClient } from '../../tests/phone/serve_client'
import { findChromium } from '../chromium.js'

const runs = 9

/** Milliseconds from the start of a page until its largest content is there, on a processor four times slower. */
async function timeToContent(browser: Browser, services: ServedClient): Promise<number> {
  const phone = await Phone.start(browser, services)
  const tools = await phone.page.context().newCDPSession(phone.page)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await phone.open()
  await phone.settle()
  const time = await phone.page.evaluate(
    () =>
      new Promise<number>((found) => {
        new PerformanceObserver((list) => found(list.getEntries().at(-1)?.startTime ?? Number.NaN)).observe({
          type: 'largest-contentful-paint',
          buffered: true,
        })
      }),
  )
  await phone.end()
  return time
}

const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN

const configs = { application: 'vite.config.ts', 'empty page': 'scripts/bench/empty_page/vite.config.ts' }
const browser = await chromium.launch({ executablePath: findChromium() })
const pages = await Promise.all(
  Object.entries(configs).map(async ([name, config]) => {
    const client = await buildClient({ config })
    const services = await serveClient(client.folder)
    return { name, client, services, times: [] as number[] }
  }),
)
// In turn, so that whatever else the computer does meets both.
for (let run = 0; run < runs; run++) {
  for (const { services, times } of pages) times.push(await timeToContent(browser, services))
}
const [application = Number.NaN, emptyPage = Number.NaN] = pages.map(({ times }) => median(times))
console.log(
  `First screen: ${(application / emptyPage).toFixed(2)} times an empty page (goal: under 2; ${Math.round(application)} ms)`,
)
await browser.close()
for (const { client, services } of pages) {
  await services.close()
  await client.remove()
}
