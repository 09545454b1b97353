import { cp, mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type Browser, type BrowserContext, chromium, type Locator, type Page } from 'playwright-core'
import type { Language } from '@/core/texts/language'
import type { TextKey } from '@/core/texts/text_table'
import { Translate } from '@/core/texts/translate'
import { basePaths, isBelow } from '../../local_services/frame/base_paths'
import { findChromium } from '../../scripts/chromium.js'
import { PushService } from './push_service'
import { seeFirst } from './see_first'
import type { ServedClient } from './serve_client'

export type Brightness = 'light' | 'dark'

export interface PhoneOptions {
  language?: Language
  brightness?: Brightness
}

/** A text key, which stands for its text in the phone's language, or the text itself. */
export type Words = TextKey | (string & {})

/** The origin at which phones with a storage folder open the application, whatever port it is served at. */
const fixedOrigin = 'http://localhost'

export const browserOptions = {
  executablePath: findChromium(),
  // Provides a fake microphone that beeps. As on phones, a touch that has moved by more than 8 pixels is no tap.
  args: ['--use-fake-device-for-media-stream', '--touch-slop-distance=8'],
}

type Role = Parameters<Page['getByRole']>[0]

/** One person's phone, with a storage, a language and a brightness of its own. */
export class Phone {
  /** The page on the screen. */
  page: Page
  /** Errors in the pages, uncaught or logged, except those of refused requests and of a missing network. */
  readonly errors: string[] = []
  private readonly expected: (string | RegExp)[] = []
  private readonly translate: Translate
  private pushService: PushService | undefined

  private constructor(
    page: Page,
    private readonly client: ServedClient,
    readonly language: Language,
    readonly brightness: Brightness,
  ) {
    this.page = page
    this.translate = new Translate(language)
  }

  static async start(
    browser: Browser,
    client: ServedClient,
    { language = 'fa', brightness = 'light' }: PhoneOptions = {},
  ): Promise<Phone> {
    const context = await browser.newContext({
      ...screen(brightness),
      baseURL: client.origin,
    })
    const page = await context.newPage()
    await chooseLanguage(page, language)
    const phone = new Phone(page, client, language, brightness)
    await phone.prepare(context)
    return phone
  }

  /** Starts a phone that keeps its storage in the folder, from where `startCopy` can copy it. */
  static async startIn(
    folder: string,
    client: ServedClient,
    { language = 'fa', brightness = 'light' }: PhoneOptions = {},
  ): Promise<Phone> {
    const { port } = new URL(client.origin)
    const context = await chromium.launchPersistentContext(folder, {
      ...screen(brightness),
      ...browserOptions,
      baseURL: fixedOrigin,
      args: [...browserOptions.args, `--host-resolver-rules=MAP localhost:80 127.0.0.1:${port}`],
    })
    const page = context.pages()[0] ?? (await context.newPage())
    await chooseLanguage(page, language)
    const phone = new Phone(page, client, language, brightness)
    await phone.prepare(context)
    return phone
  }

  /** Starts a phone with a copy of the storage in the folder. */
  static async startCopy(folder: string, client: ServedClient, options: PhoneOptions = {}): Promise<Phone> {
    const copy = await mkdtemp(join(tmpdir(), 'tavora-phone-'))
    await cp(folder, copy, { recursive: true })
    const phone = await Phone.startIn(copy, client, options)
    phone.page.context().once('close', () => rm(copy, { recursive: true, force: true, maxRetries: 3 }))
    return phone
  }

  get services(): ServedClient['services'] {
    return this.client.services
  }

  /** Starts the application, or opens another page of the same origin. */
  async open(path = '/') {
    await this.page.goto(path)
  }

  /** Closes the application. What it has stored stays, and `open` starts it again. */
  async close() {
    const context = this.page.context()
    await this.page.close()
    this.page = await context.newPage()
  }

  async restart() {
    await this.close()
    await this.open()
  }

  /**
   * Finds an element of the page in front, because the previous page may still be visible for a moment. Ignores the
   * buttons of a message banner, which can appear at any time.
   */
  find(role: Role, name: Words, { exact = true } = {}): Locator {
    const inFront = this.page.locator(':not([inert] *, [role=alert] + button, button:has(+ [role=alert]))')
    return this.page.getByRole(role, { name: this.words(name), exact }).and(inFront)
  }

  async tap(name: Words, role: Role = 'button') {
    await this.find(role, name).tap()
  }

  async write(text: string, field: Words) {
    await this.find('textbox', field).fill(text)
  }

  /** Sets the date of the phone. Its clock goes on from there. */
  async setClock(time: number) {
    const { clock } = this.page.context()
    await clock.install()
    await clock.setSystemTime(time)
  }

  /** Waits until the application is stored on the phone: from then on it starts without a network. */
  async canStartOffline() {
    await this.page.waitForFunction(() => navigator.serviceWorker.controller?.state === 'activated')
  }

  /** Takes the network away, but only once the application can start without it. */
  async goOffline() {
    await this.canStartOffline()
    await this.page.context().setOffline(true)
  }

  async goOnline() {
    await this.page.context().setOffline(false)
  }

  /** Waits until the text is visible. */
  async see(words: Words) {
    // The page below may contain the same text.
    await this.page.getByText(this.words(words)).filter({ visible: true }).first().waitFor()
  }

  /** Waits until the page shows some text and has not changed for half a second. */
  async settle() {
    await this.page.waitForFunction(() => document.body.textContent.trim() !== '')
    await this.page.evaluate(
      () =>
        new Promise((settled) => {
          let quiet = setTimeout(settled, 500)
          new MutationObserver(() => {
            clearTimeout(quiet)
            quiet = setTimeout(settled, 500)
          }).observe(document, { subtree: true, childList: true, characterData: true, attributes: true })
        }),
    )
  }

  /** Shows the guide's bubbles from the next start on. They are hidden otherwise, because they would cover buttons. */
  async showGuide() {
    await this.page.context().addInitScript(() => {
      document.adoptedStyleSheets = []
    })
  }

  /** Gives the permission for which the browser would ask at the first recording. */
  async allowMicrophone() {
    await this.page.context().grantPermissions(['microphone'])
  }

  /** Gives the permission for notifications. From now on, push messages arrive even while the application is closed. */
  async allowNotifications() {
    // The push service starts first, because the application registers as soon as it has the permission.
    this.pushService ??= await PushService.start(this.page, this.client)
    await this.page.context().grantPermissions(['notifications'])
  }

  /** Withdraws all permissions, as people can in the settings of their browser. */
  async forbidNotifications() {
    await this.page.context().clearPermissions()
    this.pushService?.forget()
  }

  /** Waits until the phone has everything that the services have pushed to it. */
  async receivePushes() {
    await this.pushService?.settle()
  }

  /** Returns the notifications that the phone shows outside of the application, each as title and text. */
  async notifications(): Promise<string[]> {
    await this.receivePushes()
    // Chromium loses a notification if somebody asks for the list at the very moment when it is being shown.
    await new Promise((passed) => setTimeout(passed, 1000))
    const worker = this.page.context().serviceWorkers().at(-1)
    return (await worker?.evaluate(notificationsHere)) ?? []
  }

  /** Presses the phone's back key, which closes whatever lies on top. */
  async back() {
    await this.page.goBack()
  }

  words(name: Words): string {
    return this.translate.getByName(name)
  }

  /** Ignores all errors that contain this text, because the journey provokes them. */
  expectError(text: string | RegExp) {
    this.expected.push(text)
  }

  get unexpectedErrors(): string[] {
    const isExpected = (error: string) =>
      this.expected.some((text) => (typeof text === 'string' ? error.includes(text) : text.test(error)))
    return [...this.errors, ...this.client.complaints].filter((error) => !isExpected(error))
  }

  /** Saves a screenshot, and returns the errors and what a screen reader finds on the page. */
  async report(picture: string): Promise<string> {
    await this.page.screenshot({ path: picture })
    return [...this.unexpectedErrors, await this.page.locator('body').ariaSnapshot()].join('\n')
  }

  async end() {
    await this.page.context().close()
  }

  private async prepare(context: BrowserContext) {
    context.setDefaultTimeout(30_000)
    context.on('weberror', (error) => this.errors.push(String(error.error().stack ?? error.error())))
    context.on('console', (message) => {
      const { url } = message.location()
      if (message.type() !== 'error' || isRefusal(message.text(), url)) return
      // Journeys go offline on purpose, and how many requests fail then is a matter of chance.
      if (message.text().includes('ERR_INTERNET_DISCONNECTED')) return
      this.errors.push(`${message.text()} (${url})`)
    })
    await context.addInitScript(hideGuide)
    context.on('page', (page) => seeFirst(page))
    await Promise.all(context.pages().map((page) => seeFirst(page)))
  }
}

/** Runs in the service worker. */
async function notificationsHere(): Promise<string[]> {
  const { registration } = globalThis as unknown as { registration: ServiceWorkerRegistration }
  return (await registration.getNotifications()).map(({ title, body }) => `${title}: ${body}`)
}

/** Whether a service has refused a request, which is normal, but which the browser logs as an error. */
function isRefusal(text: string, url: string): boolean {
  if (!text.startsWith('Failed to load resource: the server responded with a status of 4')) return false
  const { pathname } = new URL(url)
  // The browser requests this file when `chooseLanguage` opens a bare image.
  return pathname === '/favicon.ico' || basePaths.some((base) => isBelow(pathname, base))
}

function hideGuide() {
  const style = new CSSStyleSheet()
  style.replaceSync('#guide-tour { display: none }')
  document.adoptedStyleSheets = [style]
}

function screen(brightness: Brightness) {
  return {
    viewport: { width: 412, height: 915 },
    hasTouch: true,
    isMobile: true,
    // Many phones whose users read Persian are set to English.
    locale: 'en-US',
    timezoneId: 'Asia/Tehran',
    colorScheme: brightness,
  }
}

/** Stores the language, as the application does when its user chooses one. */
async function chooseLanguage(page: Page, language: Language) {
  // Opens a file of the same origin, which gives access to the storage without starting the application.
  await page.goto('/icons/icon.svg')
  await page.evaluate(
    (wanted) =>
      new Promise<void>((done) => {
        const opening = indexedDB.open('preferences', 1)
        opening.onupgradeneeded = () => opening.result.createObjectStore('preferences')
        opening.onsuccess = () => {
          const change = opening.result.transaction('preferences', 'readwrite')
          change.objectStore('preferences').put(wanted, 'locale')
          change.oncomplete = () => {
            opening.result.close()
            done()
          }
        }
      }),
    language,
  )
}
