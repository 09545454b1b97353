import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { type BrowserContext, chromium, type Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { FileOperationMetadata } from '@/domain/media/file_operation'
import { coach } from '../../local_services/people/first_people'
import { TestClient } from '../../local_services/test_client'
import { findChromium } from '../../scripts/chromium.js'
import { buildClient } from '../phone/build_client'
import { type ServedClient, serveClient } from '../phone/serve_client'
import type { MediaApplication } from './media_application/main'

declare const media: MediaApplication

const megabytes = 100

/** The profile folder of a browser, whose storage outlives the browser. */
let folder: string
let client: Awaited<ReturnType<typeof buildClient>>
let services: ServedClient
let browser: BrowserContext
let page: Page

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'tavora-large-files-'))
  client = await buildClient({ config: resolve(import.meta.dirname, 'media_application/vite.config.ts') })
  services = await serveClient(client.folder)
  await startBrowser()
  const person = new TestClient(services)
  await person.verify(coach.mobile)
  const account = [coach.id, coach.mobile, person.accessToken, person.refreshToken] as const
  await page.evaluate((given) => media.signIn(...given), account)
})

afterAll(async () => {
  await browser.close()
  await services.close()
  await client.remove()
  await rm(folder, { recursive: true })
})

async function startBrowser() {
  browser = await chromium.launchPersistentContext(join(folder, 'profile'), {
    executablePath: findChromium(),
  })
  await openPage()
}

async function openPage() {
  page = await browser.newPage()
  await page.goto(services.origin)
  await page.waitForFunction(() => 'media' in window)
}

const ways = {
  async close() {
    await page.close()
    await openPage()
  },
  async kill() {
    const session = await browser.newCDPSession(page)
    const ended = new Promise((end) => browser.on('close', end))
    // Rejects, because the browser ends before it can answer.
    session.send('Browser.crash').catch(() => {})
    await ended
    await startBrowser()
  },
}

/** Limits the storage of the application to what it uses now, plus this many megabytes. Null removes the limit. */
async function setRoom(room: number | null) {
  const session = await browser.newCDPSession(page)
  const { origin } = services
  const { usage } = await session.send('Storage.getUsageAndQuota', { origin })
  const quotaSize = room === null ? undefined : usage + room * 1024 * 1024
  await session.send('Storage.overrideQuotaForOrigin', { origin, quotaSize })
}

/** Interrupts a transfer ten times, each time further on, and lets it succeed in the end. */
async function interrupt(transfer: 'upload' | 'download', operation: FileOperationMetadata) {
  const run = () =>
    page.evaluate(([transfer, operation]) => media[transfer](operation), [transfer, operation] as const)
  for (let time = 1; time <= 10; time++) {
    // Interrupts after half of the file at the latest. Otherwise the transfer might finish before the browser has
    // ended.
    const reached = (time * megabytes) / 20
    const way = (['network', 'close', 'kill'] as const)[time % 3]
    if (way === 'close' || way === 'kill') {
      const running = run().catch(() => 'ended')
      await page.waitForFunction((bytes) => media.moved > bytes, reached * 1024 * 1024, { polling: 5 })
      await ways[way]()
      expect(await running).toBe('ended')
    } else {
      // The fault may hit any part: how much was transferred before the last interruption depends on the computer.
      const [method, path] = transfer === 'upload' ? ['PUT', 'parts/*/*'] : ['GET', 'contents/*']
      services.services.faults.order({ method, path: `/file/api/${path}`, answer: 'half' })
      expect(await run()).toMatch(/^errors\./)
    }
  }
  expect(await run()).toBeUndefined()
}

test('a large file is transferred completely, although it is interrupted ten times in each direction', async () => {
  const digest = await page.evaluate((size) => media.store(size), megabytes)
  const upload = await page.evaluate((id) => media.initiate(id), coach.id)
  if (typeof upload === 'string') throw new Error(upload)
  const operation: FileOperationMetadata = {
    accountId: coach.id,
    ownerId: coach.id,
    requestSource: 'privateMessageFile',
    id: '1',
    fileId: upload.fileId,
    uploadSessionId: upload.uploadSessionId,
    fileType: 'video',
    encryptionType: 'e2ee',
    requiresAccessToken: false,
  }
  await interrupt('upload', operation)
  const parts = services.services.received.find('PUT', `/file/api/parts/${upload.fileId}/*`)
  // What had arrived before an interruption was not sent again.
  expect(parts.length).toBeLessThan(megabytes + 20)

  await page.evaluate(() => media.delete())
  await setRoom(megabytes / 2)
  expect(await page.evaluate((operation) => media.download(operation), operation)).toBe('errors.storage_full')
  expect(await page.evaluate(() => media.list())).toEqual([])
  await setRoom(null)
  await interrupt('download', operation)
  expect(await page.evaluate(() => media.digest())).toBe(digest)
}, 300_000)

test('an encrypted file plays from any position while it is being decrypted, and nothing is stored unencrypted', async () => {
  const noise = 'nobody must ever find this noise in a file. '
  const address = await page.evaluate((noise) => media.seal(12, noise), noise)
  expect(address).toMatch(/^\/opened-media\//)
  const played = await page.evaluate(async (address) => {
    const player = document.body.appendChild(document.createElement('video'))
    const next = (event: string) =>
      new Promise((resolve, reject) => {
        player.addEventListener(event, resolve, { once: true })
        player.addEventListener('error', () => reject(player.error), { once: true })
      })
    player.muted = true
    player.src = address
    await next('loadedmetadata')
    const places = []
    for (const place of [700, 20, 400]) {
      player.currentTime = place
      await next('seeked')
      await player.play()
      await next('timeupdate')
      places.push(Math.round(player.currentTime / 10) * 10)
    }
    return { duration: Math.round(player.duration), places }
  }, address)
  expect(played).toEqual({ duration: 720, places: [700, 20, 400] })

  // Proves that the search below would find the text if it were stored unencrypted.
  await page.evaluate((noise) => media.storeInTheClear(noise), noise)
  await browser.close()
  const files = await readdir(folder, { recursive: true, withFileTypes: true })
  const found = []
  for (const file of files.filter((entry) => entry.isFile())) {
    const path = join(file.parentPath, file.name)
    if ((await readFile(path)).includes(noise)) found.push(path)
  }
  expect(found).toHaveLength(1)
})
