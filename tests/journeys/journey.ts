import { join, relative, resolve } from 'node:path'
import { type Browser, chromium } from 'playwright-core'
import { inject, test } from 'vitest'
import { browserOptions, Phone, type PhoneOptions } from '../phone/phone'
import { type ServedClient, serveClient } from '../phone/serve_client'
import { serveSignedIn, takeSignedIn } from '../phone/signed_in_people'

const pictures = resolve(import.meta.dirname, '../../look/failures')

interface TakenPhone extends PhoneOptions {
  /** The owner, who has already signed in on this phone. Only with `journeyAtHome`; if absent, the phone is new. */
  of?: { mobile: string }
  services?: ServedClient
}

export interface Journey {
  /** Whether the coach and the athlete have already signed in, each on a phone of their own. */
  startsAtHome: boolean
  /** Whether files are uploaded and downloaded at another origin than that of the services. */
  hasFileHost: boolean
  browser: Browser
  /** The production build with all services. Each attempt at a journey has its own: a failed one leaves no traces. */
  services: ServedClient
  /** Returns a phone. Errors in its pages fail the journey, unless `expectError` has announced them. */
  takePhone: (options?: TakenPhone) => Promise<Phone>
  phone: Phone
}

/** A test that uses the application as people do, from its first start. */
export const journey = test.extend<Journey>({
  startsAtHome: [false, { scope: 'file' }],
  hasFileHost: [false, { scope: 'file' }],
  browser: [
    // biome-ignore lint/correctness/noEmptyPattern: the test runner reads the names that a fixture needs from here
    async ({}, use) => {
      const browser = await chromium.launch(browserOptions)
      await use(browser)
      await browser.close()
    },
    { scope: 'file' },
  ],
  services: async ({ startsAtHome, hasFileHost }, use) => {
    const client = inject('clientFolder')
    const services = await (startsAtHome
      ? serveSignedIn(client, inject('people'), { hasFileHost })
      : serveClient(client, undefined, { hasFileHost }))
    await use(services)
    await services.close()
  },
  takePhone: async ({ browser, services, task, onTestFinished }, use) => {
    const phones: Phone[] = []
    const reports: string[] = []
    // Throws the errors here. If this fixture failed at its end, `services` would not be closed, and a retry would
    // reuse them.
    onTestFinished(() => {
      // The stack would only lead to this line.
      if (reports.length > 0) throw Object.assign(new Error(reports.join('\n\n')), { stack: '' })
    })
    await use(async ({ of: owner, services: own = services, ...options } = {}) => {
      const phone = await (owner
        ? takeSignedIn(inject('people'), owner, own, options)
        : Phone.start(browser, own, options))
      phones.push(phone)
      return phone
    })
    const failed = task.result?.state === 'fail'
    for (const [index, phone] of phones.entries()) {
      if (failed || phone.unexpectedErrors.length > 0) {
        const picture = join(pictures, `${task.name} ${index + 1}.png`.replaceAll(/[^\w.]+/g, '_'))
        reports.push(
          `Phone ${index + 1}, ${relative(process.cwd(), picture)}:\n${await phone.report(picture)}`,
        )
      }
      await phone.end()
    }
  },
  phone: async ({ takePhone }, use) => use(await takePhone()),
})

/** For everything except signing in: after `takePhone({ of: coach })` and `phone.open()`, the home page is shown. */
export const journeyAtHome = journey.extend<Pick<Journey, 'startsAtHome'>>({
  startsAtHome: [true, { scope: 'file' }],
})
