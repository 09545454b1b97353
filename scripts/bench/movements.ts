// Measures how long a slow phone takes to find a movement after a key press, among 1,000 compared with 20.
import { chromium } from 'playwright-core'
import { coach } from '../../local_services/people/first_people'
import { buildClient } from '../../tests/phone/build_client'
import { openMovements } from '../../tests/phone/open_movements'
import { Phone } from '../../tests/phone/phone'
import { serveClient } from '../../tests/phone/serve_client'
import { signIn } from '../../tests/phone/sign_in'
import { findChromium } from '../chromium.js'
import { slowDown } from './empty_page/time_to_content'
import { median, report, timeToSee } from './touch/time_to_see'

const runs = 15

const browser = await chromium.launch({ executablePath: findChromium() })
const build = await buildClient()
const services = await serveClient(build.folder)
const phone = await Phone.start(browser, services, { language: 'en' })
await signIn(phone, coach)
phone.services.training.stock('Few', 20)
phone.services.training.stock('Many', 1000)
await openMovements(phone)
await slowDown(phone)

const search = phone.page.getByPlaceholder(phone.words('workout.movement.search_hint'))
const times = { Few: [] as number[], Many: [] as number[] }
for (let run = 0; run < runs; run++) {
  for (const name of ['Few', 'Many'] as const) {
    await phone.page.getByRole('button', { name: new RegExp(name) }).tap()
    await phone.see('Press 1')
    await phone.settle()
    times[name].push(await timeToSee(search, 'Squat', 'main h3', 'q'))
  }
}
report('A movement found among 1,000', median(times.Many), median(times.Few), 'as among 20', 1.3)

await browser.close()
await services.close()
await build.remove()
