// Measures how long a slow phone takes to change and preview a program of 2,000 parts, compared with one of 20.
import { type Browser, chromium } from 'playwright-core'
import { coach } from '../../local_services/people/first_people'
import { buildClient } from '../../tests/phone/build_client'
import { Phone } from '../../tests/phone/phone'
import { serveClient } from '../../tests/phone/serve_client'
import { signIn } from '../../tests/phone/sign_in'
import { addSession, addSet, beginProgram, writeDetails } from '../../tests/phone/write_program'
import { findChromium } from '../chromium.js'
import { slowDown } from './empty_page/time_to_content'
import { median, report, timeToSee } from './touch/time_to_see'

/** At most 7, because each run enters its number as the minimum of repetitions, and new sets already have 8. */
const runs = 7
const movement = 'پرس سینه هالتر'
/** A session, its section and group, and eight sets with a row each. */
const partsInSession = 19

/**
 * Opens a program with about this many parts in a coach's editor. It is written as one session, which is then copied.
 */
async function write(browser: Browser, clientFolder: string, parts: number) {
  const client = await serveClient(clientFolder)
  const phone = await Phone.start(browser, client)
  await signIn(phone, coach)
  await beginProgram(phone)
  await writeDetails(phone, 'Bench')
  await addSession(phone, 'Session')
  await addSet(phone, movement)
  const press = (button: Parameters<Phone['find']>[1], times: number) =>
    phone
      .find('button', button)
      .first()
      .evaluate(async (element, count) => {
        for (let n = 0; n < count; n++) {
          if (element instanceof HTMLElement) element.click()
          await new Promise((frame) => requestAnimationFrame(frame))
        }
      }, times)
  await press('workout.program.duplicate_set', 7)
  for (const level of ['groups', 'sections', 'sessions'] as const) {
    await phone.tap(`workout.builder.return_to_${level}`)
  }
  await press('menu.copy', Math.floor(parts / partsInSession) - 1)
  for (let level = 0; level < 3; level++) {
    await phone.settle()
    await phone.find('button', 'workout.builder.open').first().tap()
  }
  await phone.settle()
  await slowDown(phone)
  return { phone, client, times: { change: [] as number[], preview: [] as number[] } }
}

const browser = await chromium.launch({ executablePath: findChromium() })
const build = await buildClient()
const [small, large] = [await write(browser, build.folder, 20), await write(browser, build.folder, 2000)]
for (let run = 1; run <= runs; run++) {
  // The two take turns, so that other work of the computer affects both.
  for (const { phone, times } of [small, large]) {
    await phone.page
      .getByRole('button', { name: movement })
      .first()
      .evaluate((row) => (row as HTMLElement).click())
    await phone.write(String(run), 'workout.set.minimum_reps')
    times.change.push(
      await timeToSee(phone.find('button', 'label.save'), `${'۰۱۲۳۴۵۶۷۸۹'[run]}–`, 'main button'),
    )
    await phone.settle()
    times.preview.push(await timeToSee(phone.find('button', 'workout.preview.action'), 'Session', 'h3'))
    await phone.settle()
    await phone.back()
    await phone.settle()
  }
}

const compare = (what: string, of: 'change' | 'preview') =>
  report(what, median(large.times[of]), median(small.times[of]), 'as in one of 20', 1.5)
compare('A row changed in a program of 2,000 parts', 'change')
compare('The preview of a program of 2,000 parts', 'preview')

await browser.close()
for (const { client } of [small, large]) await client.close()
await build.remove()
