// Measures how long a slow phone takes to start, compared with a page that has only the view library.
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { coach } from '../../local_services/people/first_people'
import { buildClient } from '../../tests/phone/build_client'
import { Phone } from '../../tests/phone/phone'
import { serveClient } from '../../tests/phone/serve_client'
import { signIn } from '../../tests/phone/sign_in'
import { BareBrowser } from './empty_page/bare_browser'
import { median, report } from './touch/time_to_see'

const runs = 9
const home = 'http://localhost/'

const builds = await Promise.all([
  buildClient(),
  buildClient({ config: 'scripts/bench/empty_page/vite.config.ts' }),
])
const [application, emptyPage] = await Promise.all([
  serveClient(builds[0].folder),
  serveClient(builds[1].folder),
])
const profile = await mkdtemp(join(tmpdir(), 'tavora-profile-'))
const phone = await Phone.startIn(profile, application)
await signIn(phone, coach)
await phone.canStartOffline()
await phone.end()

const browser = await BareBrowser.start(profile, new URL(application.origin).port)
// The first start does not count, because the browser has to compile the code. Later ones find it in the cache.
await browser.timeToContent(home, { isFirstVisit: false })
const times = { emptyPage: [] as number[], firstScreen: [] as number[], home: [] as number[] }
// The pages take turns, so that other work of the computer affects all of them.
for (let run = 0; run < runs; run++) {
  times.emptyPage.push(await browser.timeToContent(emptyPage.origin, { isFirstVisit: true }))
  times.firstScreen.push(await browser.timeToContent(application.origin, { isFirstVisit: true }))
  times.home.push(await browser.timeToContent(home, { isFirstVisit: false }))
}

const unit = median(times.emptyPage)
report('First screen', median(times.firstScreen), unit, 'an empty page', 1.5)
report('Home page of a signed-in account', median(times.home), unit, 'an empty page', 1.5)
const scriptSize = await browser.scriptSize(home)
console.log(`A signed-in start reads ${Math.round(scriptSize / 1000)} kB of script`)

await browser.close()
await Promise.all([application, emptyPage].map((client) => client.close()))
await Promise.all([...builds.map((build) => build.remove()), rm(profile, { recursive: true })])
