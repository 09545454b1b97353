// Measures how long a slow phone takes to open a session in a program of 52 weeks, compared with one of a single week,
// and to tick off a set among 10,000 stages, compared with 10.
import { chromium } from 'playwright-core'
import { athlete } from '../../local_services/people/first_people'
import { buildClient } from '../../tests/phone/build_client'
import { openProgram } from '../../tests/phone/open_training'
import { Phone } from '../../tests/phone/phone'
import { serveClient } from '../../tests/phone/serve_client'
import { signIn } from '../../tests/phone/sign_in'
import { findChromium } from '../chromium.js'
import { slowDown } from './empty_page/time_to_content'
import { median, report, timeToSee } from './touch/time_to_see'

const runs = 9

type Size = Parameters<Phone['services']['training']['grow']>[0]

const browser = await chromium.launch({ executablePath: findChromium() })
const build = await buildClient()

/** Starts a phone with services of its own, so that two phones can be measured in turn. */
async function begin() {
  const services = await serveClient(build.folder)
  const phone = await Phone.start(browser, services, { language: 'en' })
  await signIn(phone, athlete)
  await slowDown(phone)
  return { phone, services }
}

/** Adds a program at the top of the athlete's list, and opens it. */
async function openNew(phone: Phone, name: string, size: Size) {
  Object.assign(phone.services.training.grow(size), { name, createdAt: Date.now() })
  await openProgram(phone, name)
  await phone.settle()
}

const startOf = (phone: Phone) =>
  phone.page.getByRole('button', { name: phone.words('workout.session.start') }).first()

const people = [await begin(), await begin()] as const
const [short, long] = [people[0].phone, people[1].phone]

const opened = { short: [] as number[], long: [] as number[] }
for (let run = 0; run < runs; run++) {
  for (const [phone, weeks, times] of [
    [short, 1, opened.short],
    [long, 52, opened.long],
  ] as const) {
    await openNew(phone, `${weeks} weeks, ${run}`, { weeks })
    times.push(await timeToSee(startOf(phone), phone.words('workout.session.title'), 'h1'))
    for (let page = 0; page < 3; page++) {
      await phone.back()
      await phone.settle()
    }
  }
}

const sizes = { short: { rows: 10, rounds: 1 }, long: { rows: 100, rounds: 100 } }
for (const [phone, size] of [
  [short, sizes.short],
  [long, sizes.long],
] as const) {
  await openNew(phone, 'stages', { weeks: 1, sessionsPerWeek: 1, ...size })
  await startOf(phone).tap()
  await phone.find('heading', 'workout.session.title').waitFor()
  await phone.tap('workout.session.start')
  await phone.tap('workout.execution.start_group')
}
const ticked = { short: [] as number[], long: [] as number[] }
for (let row = 1; row < sizes.short.rows; row++) {
  for (const [phone, times, { rows }] of [
    [short, ticked.short, sizes.short],
    [long, ticked.long, sizes.long],
  ] as const) {
    await phone.settle()
    const done = phone.find('button', 'workout.guided.done')
    times.push(await timeToSee(done, `Row ${row + 1} of ${rows}`, 'main p'))
  }
}

report('A session of 52 weeks', median(opened.long), median(opened.short), 'as of a week', 1.3)
report('A set among 10,000 stages', median(ticked.long), median(ticked.short), 'as among 10', 1.3)

await browser.close()
for (const { services } of people) await services.close()
await build.remove()
