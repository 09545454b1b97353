// How long a slow phone takes to start, against a page that has only the view library.
import { type Browser, chromium } from 'playwright-core'
import { coach } from '../../local_services/people/first_people'
import { buildClient } from '../../tests/phone/build_client'
import { Phone } from '../../tests/phone/phone'
import { type ServedClient, serveClient } from '../../tests/phone/serve_client'
import { signIn } from '../../tests/phone/sign_in'
import { findChromium } from '../chromium.js'
import { timeToContent } from './empty_page/time_to_content'

const runs = 9

async function firstStart(browser: Browser, client: ServedClient): Promise<number> {
  const phone = await Phone.start(browser, client)
  const time = await timeToContent(phone)
  await phone.end()
  return time
}

async function laterStart(phone: Phone): Promise<number> {
  const context = phone.page.context()
  await phone.page.close()
  phone.page = await context.newPage()
  return timeToContent(phone)
}

const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN

const browser = await chromium.launch({ executablePath: findChromium() })
const builds = await Promise.all([
  buildClient(),
  buildClient({ config: 'scripts/bench/empty_page/vite.config.ts' }),
])
const [application, emptyPage] = await Promise.all([
  serveClient(builds[0].folder),
  serveClient(builds[1].folder),
])
const signedIn = await Phone.start(browser, application)
await signIn(signedIn, coach)

const times = { emptyPage: [] as number[], firstScreen: [] as number[], home: [] as number[] }
// In turn, so that whatever else the computer does meets all of them.
for (let run = 0; run < runs; run++) {
  times.emptyPage.push(await firstStart(browser, emptyPage))
  times.firstScreen.push(await firstStart(browser, application))
  times.home.push(await laterStart(signedIn))
}

const unit = median(times.emptyPage)
const report = (what: string, time: number) =>
  console.log(
    `${what}: ${(time / unit).toFixed(2)} times an empty page (goal: under 1.5; ${Math.round(time)} ms)`,
  )
report('First screen', median(times.firstScreen))
report('Home page of a signed-in account', median(times.home))

// With everything that it reads ahead.
await signedIn.page.waitForLoadState('networkidle')
const scriptBytes = await signedIn.page.evaluate(() =>
  performance
    .getEntriesByType('resource')
    .filter((entry) => entry instanceof PerformanceResourceTiming && entry.name.endsWith('.js'))
    .reduce((sum, entry) => sum + (entry as PerformanceResourceTiming).decodedBodySize, 0),
)
console.log(`A signed-in start reads ${Math.round(scriptBytes / 1000)} kB of script`)

await browser.close()
await Promise.all([application, emptyPage].map((client) => client.close()))
await Promise.all(builds.map((build) => build.remove()))
