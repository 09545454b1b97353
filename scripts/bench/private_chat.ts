// Measures how long a slow phone takes to open a chat of 10,000 messages, compared with a page that has only the view
// library, and to show a message that is sent there, compared with a chat of 10.
import { chromium, type Locator } from 'playwright-core'
import { coach, friend } from '../../local_services/people/first_people'
import { buildClient } from '../../tests/phone/build_client'
import { Phone } from '../../tests/phone/phone'
import { serveClient } from '../../tests/phone/serve_client'
import { signIn } from '../../tests/phone/sign_in'
import { findChromium } from '../chromium.js'
import { slowDown, timeToContent } from './empty_page/time_to_content'
import { median, report, timeToSee } from './touch/time_to_see'

const runs = 9
const messages = 10_000

/** Returns the milliseconds from a tap until a message with the text is painted. */
const timeToMessage = (target: Locator, text: string) => timeToSee(target, text, '[data-message]')

/** Waits until the phone has acknowledged the message, which it does once it has everything up to there. */
async function arrived({ services }: Phone, messageId: string): Promise<void> {
  const isConfirmed = () =>
    services.received
      .find('PUSH', 'ordinary.delivery.request')
      .some(({ body }) => JSON.stringify(body).includes(messageId))
  while (!isConfirmed()) await new Promise((next) => setTimeout(next, 1_000))
}

const browser = await chromium.launch({ executablePath: findChromium() })
const builds = [
  await buildClient(),
  await buildClient({ config: 'scripts/bench/empty_page/vite.config.ts' }),
] as const
const [application, emptyPage] = [await serveClient(builds[0].folder), await serveClient(builds[1].folder)]

const phone = await Phone.start(browser, application)
await signIn(phone, coach)
const { residents } = phone.services
residents.moment = 100_000
for (let n = 0; n < 10; n++) residents.say(coach.id, `small ${n}`)
const [writer] = residents.fillInbox(coach.id, { people: 1, messages })
await arrived(phone, residents.say(coach.id, 'the last one', { from: writer }))
await phone.tap('label.chats')
const rows = phone.page.getByRole('button')
const chats = { small: rows.filter({ hasText: friend.name }), large: rows.filter({ hasText: 'زهرا' }) }
await slowDown(phone)

const times = { empty: [] as number[], opened: [] as number[], small: [] as number[], large: [] as number[] }
for (let run = 0; run < runs; run++) {
  const page = await Phone.start(browser, emptyPage)
  times.empty.push(await timeToContent(page))
  await page.end()
  for (const size of ['small', 'large'] as const) {
    const opened = await timeToMessage(chats[size], '')
    if (size === 'large') times.opened.push(opened)
    await phone.settle()
    const text = `${size} ${run}!`
    await phone.write(text, 'label.message')
    times[size].push(await timeToMessage(phone.find('button', 'label.send'), text))
    await phone.back()
    await phone.settle()
  }
}

report('A chat of 10,000 messages', median(times.opened), median(times.empty), 'an empty page', 2)
report('A message sent there', median(times.large), median(times.small), 'as in a chat of 10', 1.3)

await browser.close()
for (const client of [application, emptyPage]) await client.close()
for (const build of builds) await build.remove()
