import { expect } from 'vitest'
import { athlete, coach, friend } from '../../local_services/people/first_people'
import { TestClient } from '../../local_services/test_client'
import type { Phone } from '../phone/phone'
import type { ServedClient } from '../phone/serve_client'
import { journeyAtHome } from './journey'

/** A script that leaves a mark in `localStorage`. If it runs as the application, the application can see the mark. */
const robbery = "localStorage.setItem('robbed', 'yes')"

/** Uploads the content, and returns the path under which the file service serves it. */
async function upload(services: ServedClient, mimeType: string, content: string): Promise<string> {
  const person = new TestClient(services)
  await person.verify(athlete.mobile)
  const { body } = await person.request('POST', '/file/api/Files/InitiateUpload', {
    fileName: 'a',
    ttlSeconds: null,
    mimeType,
    fileSize: content.length,
    isPublic: false,
    extraMetadataJson: '{}',
  })
  const [{ uploadUrl }] = body.uploadUrls as [{ uploadUrl: string }]
  await fetch(uploadUrl, { method: 'PUT', body: content })
  const about = { fileId: body.fileId, totalParts: 1 }
  const done = await person.request('POST', '/file/api/Files/CompleteUpload', about)
  const { pathname, search } = new URL(String(done.body.downloadUrl))
  return pathname + search
}

/** Opens the URL in a tab of its own, as a link can do. */
async function openByItself({ page }: Phone, address: string) {
  const tab = await page.context().newPage()
  // Fails if the browser downloads the file instead of showing it.
  await tab.goto(address).catch(() => {})
  await tab.waitForTimeout(300)
  await tab.close()
}

const isRobbed = ({ page }: Phone) => page.evaluate(() => localStorage.getItem('robbed'))

journeyAtHome(
  'files that others have uploaded never run scripts as the application',
  async ({ takePhone, services }) => {
    const phone = await takePhone({ of: coach })
    await phone.open()
    await phone.canStartOffline()
    phone.expectError('sandboxed')
    const pages = [
      ['text/html', `<script>${robbery}</script>`],
      ['image/svg+xml', `<svg xmlns="http://www.w3.org/2000/svg"><script>${robbery}</script></svg>`],
      [
        'application/xhtml+xml',
        `<html xmlns="http://www.w3.org/1999/xhtml"><script>${robbery}</script></html>`,
      ],
    ] as const
    for (const [type, content] of pages) await openByItself(phone, await upload(services, type, content))
    expect(await isRobbed(phone)).toBeNull()

    // A valid picture that is a valid page, too.
    const start = Buffer.from('GIF89a\x01\0\x01\0\x80\0\0\0\0\0\xff\xff\xff', 'latin1')
    const page = Buffer.from(`<script>${robbery}</script>`)
    const end = Buffer.from('\0,\0\0\0\0\x01\0\x01\0\0\x02\x02D\x01\0;', 'latin1')
    const comment = Buffer.from([0x21, 0xfe, page.length])
    const content = Buffer.concat([start, comment, page, end])
    const picture = { type: 'image', content, fileName: 'a.html', mimeType: 'image/gif' } as const
    services.services.residents.send(coach.id, { ...picture, about: { width: 1, height: 1, blurHash: '' } })
    await phone.tap('label.chats')
    await phone.page.getByRole('button', { name: friend.name }).first().tap()
    await phone.tap('label.download')
    const shown = phone.page.locator('article img')
    await expect.poll(() => shown.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(1)
    await openByItself(phone, (await shown.getAttribute('src')) ?? '')
    expect(await isRobbed(phone)).toBeNull()
  },
)
