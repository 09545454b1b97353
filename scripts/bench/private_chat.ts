// How long a chat of 10,000 messages takes to open, against an empty page, and a message to appear in it once all of
// them were read, against a chat of 10.
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { coach } from '../../local_services/people/first_people'
import { TestClient } from '../../local_services/test_client'
import { buildClient } from '../../tests/phone/build_client'
import { serveClient } from '../../tests/phone/serve_client'
import { findChromium } from '../chromium.js'
import type { Bench } from './private_chat/main'

declare const bench: Bench

const sizes = [10, 10_000] as const
const runs = 15

const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN

const build = await buildClient({ config: 'scripts/bench/private_chat/vite.config.ts' })
const client = await serveClient(build.folder)
// A profile on the disk: in a private window, files are written thirty times slower.
const folder = await mkdtemp(join(tmpdir(), 'bench-'))
const browser = await chromium.launchPersistentContext(folder, { executablePath: findChromium() })
const page = await browser.newPage()
page.on('console', (m) => console.log('CONSOLE', m.text()))
await page.goto(client.origin)
const device = new TestClient(client)
await device.verify(coach.mobile)
const signIn = [coach.id, coach.mobile, device.accessToken, device.refreshToken] as const
await page.evaluate((values) => bench.signIn(...values), signIn)

const { residents } = client.services
const [small = '', large = ''] = sizes.flatMap((messages) =>
  residents.fillInbox(coach.id, { people: 1, messages }),
)
while ((await page.evaluate(() => bench.countMessages())) < sizes[0] + sizes[1]) {
  await new Promise((next) => setTimeout(next, 500))
}

const openChat = (peerId: string) =>
  page.evaluate((values) => bench.openChat(...values), [coach.id, peerId] as const)
const close = () => page.evaluate(() => bench.closePage())

const empty: number[] = []
const opened: number[] = []
// In turn, so that whatever else the computer does meets all of them.
for (let run = 0; run < runs; run++) {
  empty.push(await page.evaluate(() => bench.openEmptyPage()))
  await close()
  opened.push(await openChat(large))
  await close()
}

async function timesToSend(peerId: string): Promise<number[]> {
  await openChat(peerId)
  await page.evaluate(() => bench.readAll())
  const times: number[] = []
  for (let run = 0; run < runs; run++) {
    times.push(await page.evaluate((text) => bench.send(text), `${peerId} ${run}`))
  }
  await close()
  return times
}

const inSmall = median(await timesToSend(small))
const inLarge = median(await timesToSend(large))

const report = (what: string, time: number, unit: number, than: string, goal: number) =>
  console.log(
    `${what}: ${(time / unit).toFixed(2)} times ${than} (goal: under ${goal}; ${Math.round(time)} ms)`,
  )
report('A chat of 10,000 messages opens', median(opened), median(empty), 'an empty page', 2)
report('A message appears in it, once all are read', inLarge, inSmall, 'as in a chat of 10', 1.3)

await browser.close()
await client.close()
await build.remove()
await rm(folder, { recursive: true })
