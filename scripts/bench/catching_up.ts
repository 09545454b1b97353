// Measures how a slow phone catches up with 5,000 messages in 200 chats, compared with one that has missed nothing.
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { coach } from '../../local_services/people/first_people'
import { TestClient } from '../../local_services/test_client'
import { buildClient } from '../../tests/phone/build_client'
import { serveClient } from '../../tests/phone/serve_client'
import { findChromium } from '../chromium.js'
import type { BenchPhone, Times } from './catching_up/main'

/**
 * Exists only in the page, where `main.ts` puts it on the global object. It can therefore be used
 * only inside functions given to `evaluate`, which receive their values as arguments because they
 * cannot see variables of this script.
 */
declare const phone: BenchPhone

interface Missed {
  readonly messages: number
  readonly ttlSeconds?: number
}

/** Lets a phone miss messages, and measures how it catches up on a processor that is four times slower. */
async function comeBack(clientFolder: string, { messages, ttlSeconds }: Missed): Promise<Times> {
  const client = await serveClient(clientFolder)
  // A profile on the disk: in a private window, files are written thirty times slower.
  const folder = await mkdtemp(join(tmpdir(), 'bench-'))
  const browser = await chromium.launchPersistentContext(folder, { executablePath: findChromium() })
  try {
    const before = await browser.newPage()
    await before.goto(client.origin)
    // Signs in from Node, so that the page needs no sign-in screen and just takes over the tokens.
    const device = new TestClient(client)
    await device.verify(coach.mobile)
    const signIn = [coach.id, coach.mobile, device.accessToken, device.refreshToken] as const
    await before.evaluate((values) => phone.signIn(...values), signIn)
    // The page must be gone before the inbox is filled, or it would receive the messages as they
    // come. The profile keeps the account for the next page.
    await before.close()

    client.services.residents.fillInbox(coach.id, { people: 200, messages, ttlSeconds })
    const page = await browser.newPage()
    const tools = await browser.newCDPSession(page)
    // Set before the navigation, so that loading and starting the application are slowed down too.
    // Signing in ran at full speed.
    await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
    await page.goto(client.origin)
    return await page.evaluate((values) => phone.catchUp(...values), [coach.id, messages] as const)
  } finally {
    // The browser has to end before its profile folder is deleted.
    await browser.close()
    await client.close()
    await rm(folder, { recursive: true })
  }
}

const build = await buildClient({ config: 'scripts/bench/catching_up/vite.config.ts' })
/**
 * Runs without messages come first and last, so that one disturbed run does not set the unit.
 */
const idle = [await comeBack(build.folder, { messages: 0 })]
const ordinary = await comeBack(build.folder, { messages: 5_000 })
const timed = await comeBack(build.folder, { messages: 5_000, ttlSeconds: 3_600 })
idle.push(await comeBack(build.folder, { messages: 0 }))
await build.remove()

/**
 * The faster idle run is the unit: with 800 and 760 ms, a connection after 1,140 ms is reported as
 * 1.50 times.
 */
const unit = Math.min(...idle.map(({ open }) => open))
const report = (what: string, time: number, goal: number) =>
  console.log(
    `${what}: ${(time / unit).toFixed(2)} times a connection without news (goal: under ${goal}; ${Math.round(time)} ms)`,
  )
report('Connected, with 5,000 messages waiting', ordinary.open, 1.5)
report('The newest of 200 chats can be read', ordinary.readable, 2.5)
report('Connected, with 5,000 timed ones waiting', timed.open, 2.5)
console.log(
  `Longest pause after that: ${Math.round(ordinary.longestTask)} ms; all there after ${Math.round(ordinary.complete / 1000)} s`,
)
