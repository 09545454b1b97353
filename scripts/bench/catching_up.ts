// How long a slow phone that was away takes to catch up with 5,000 messages from 200 people.
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { coach } from '../../local_services/people/first_people'
import { TestClient } from '../../local_services/test_client'
import { buildClient } from '../../tests/phone/build_client'
import { serveClient } from '../../tests/phone/serve_client'
import { findChromium } from '../chromium.js'
import type { BenchPhone } from './catching_up/main'

declare const phone: BenchPhone

const people = 200
const messages = 5_000

const build = await buildClient({ config: 'scripts/bench/catching_up/vite.config.ts' })

async function measure(ttlSeconds?: number) {
  const client = await serveClient(build.folder)
  const folder = await mkdtemp(join(tmpdir(), 'bench-'))
  // A profile on the disk: in a private window, files are written thirty times slower.
  const browser = await chromium.launchPersistentContext(folder, { executablePath: findChromium() })
  const signingIn = await browser.newPage()
  await signingIn.goto(client.origin)
  const { accessToken, refreshToken } = await signedInClient(client)
  await signingIn.evaluate(([...values]) => phone.signIn(...values), [
    coach.id,
    coach.mobile,
    accessToken,
    refreshToken,
  ] as const)
  await signingIn.close()

  client.services.residents.fillInbox(coach.id, { people, messages, ttlSeconds })
  const page = await browser.newPage()
  const tools = await browser.newCDPSession(page)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: Number(process.env.RATE ?? 4) })
  await page.goto(client.origin)
  const times = await page.evaluate(([id, count]) => phone.catchUp(id, count), [coach.id, messages] as const)
  await browser.close()
  await client.close()
  await rm(folder, { recursive: true })
  return times
}

async function signedInClient(client: Awaited<ReturnType<typeof serveClient>>) {
  const device = new TestClient(client)
  await device.verify(coach.mobile)
  return device
}

console.log('Timed messages:', await measure(3_600))
await build.remove()
