import { join, relative, resolve } from 'node:path'
import { type Browser, chromium } from 'playwright-core'
import { inject, test } from 'vitest'
import { browserOptions, Phone, type PhoneOptions } from '../phone/phone'
import { type ServedClient, serveClient } from '../phone/serve_client'
import { serveSignedIn, takeSignedIn } from '../phone/signed_in_people'

const pictures = resolve(import.meta.dirname, '../../look/failures')

interface TakenPhone extends PhoneOptions {
  /** Whose phone it is; absent, it is new. Only with `journeyAtHome`. */
  of?: { mobile: string }
  services?: ServedClient
}

export interface Journey {
  /** Whether the services know the two first people already, who have signed in on phones of their own. */
  startsAtHome: boolean
  /** Whether files come and go at another origin than the services. */
  hasFileHost: boolean
  browser: Browser
  /** The production build with all services. Each attempt at a journey has its own: one that failed leaves no traces. */
  services: ServedClient
  /** Hands over a new phone. Its uncaught errors fail the journey, unless `expectError` has named them. */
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
    // Not at the end of this fixture: the next attempt would go on with what this one has left.
    onTestFinished(() => {
      // Where this line stands helps nobody.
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

/** For everything that does not concern signing in: `takePhone({ of: coach })`, `phone.open()`, and the home page is there. */
export const journeyAtHome = journey.extend<Pick<Journey, 'startsAtHome'>>({
  startsAtHome: [true, { scope: 'file' }],
})
