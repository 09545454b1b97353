import { join, relative, resolve } from 'node:path'
import { type Browser, chromium, type Page } from 'playwright-core'
import { Translate } from '@/core/texts/translate'
import { buildClient } from '../phone/build_client'
import { browserOptions, Phone } from '../phone/phone'
import { serveClient } from '../phone/serve_client'

/** Maps the name of each screen to the way there from the start of the application. */
export type Screens = Record<string, (phone: Phone) => Promise<void>>

const named: Screens = Object.fromEntries(
  Object.values(import.meta.glob<Screens>('./*.look.ts', { eager: true, import: 'screens' })).flatMap(
    (screens) => Object.entries(screens),
  ),
)
const folder = resolve(import.meta.dirname, '../../look')

/** Saves pictures of the given screens, and returns the exit code of the program. */
export async function look(wanted: string[]): Promise<number> {
  const unknown = wanted.filter((name) => !wayTo(name))
  if (wanted.length === 0 || unknown.length > 0) {
    for (const name of unknown) console.log(`There is no screen "${name}".`)
    console.log(`npm run look -- SCREEN…
  ${Object.keys(named).join(', ')}  a screen by its name; tests/looks/*.look.ts tell the way to each
  /                a path of the application
  gallery/SECTION  the shared views`)
    return 2
  }
  const [browser, client] = await Promise.all([
    chromium.launch(browserOptions),
    buildClient({ config: 'tests/looks/vite.config.ts' }),
  ])
  try {
    let exitCode = 0
    for (const name of wanted) if (!(await lookAt(name, browser, client.folder))) exitCode = 1
    return exitCode
  } finally {
    await browser.close()
    await client.remove()
  }
}

function wayTo(name: string): ((phone: Phone) => Promise<void>) | undefined {
  if (name.startsWith('/')) return (phone) => phone.open(name)
  const [gallery, section] = name.split('/')
  if (gallery === 'gallery') return (phone) => openGallery(phone, section)
  return named[name]
}

async function openGallery(phone: Phone, section?: string) {
  await phone.open(
    `/gallery.html?${new URLSearchParams({ language: phone.language, ...(section && { section }) })}`,
  )
  await phone.page.getByRole('heading').first().waitFor()
  await growToContent(phone.page)
}

/** Makes the screen high enough to show everything without scrolling. */
async function growToContent(page: Page) {
  const hidden = await page.evaluate(() =>
    Math.max(...[...document.querySelectorAll('*')].map((each) => each.scrollHeight - each.clientHeight)),
  )
  await page.setViewportSize({ width: 412, height: Math.min(915 + hidden, 8000) })
}

/** Returns false if the screen was not reached, or if something went wrong on the way. */
async function lookAt(name: string, browser: Browser, clientFolder: string): Promise<boolean> {
  const sheet = join(folder, `${name.replaceAll(/\W+/g, '_').replace(/^_/, '') || 'start'}.png`)
  const found = await Promise.all(
    Translate.languages().map(async (language) => {
      const services = await serveClient(clientFolder)
      const phone = await Phone.start(browser, services, { language })
      try {
        await wayTo(name)?.(phone)
        await phone.settle()
      } catch (error) {
        phone.errors.push(String(error))
      }
      const pictures = []
      for (const brightness of ['light', 'dark']) {
        // Changes the brightness as the user's own choice does, without building the views again.
        await phone.page.evaluate((wanted) => {
          document.documentElement.style.colorScheme = wanted
        }, brightness)
        const path = sheet.replace('.png', `.${language}.${brightness}.png`)
        pictures.push(await phone.page.screenshot({ path, animations: 'disabled' }))
      }
      await phone.end()
      await services.close()
      return { pictures, faults: phone.unexpectedErrors.map((error) => `  ${language}: ${error}`) }
    }),
  )
  await drawSheet(
    browser,
    found.flatMap(({ pictures }) => pictures),
    sheet,
  )
  const faults = found.flatMap((each) => each.faults)
  console.log([relative(process.cwd(), sheet), ...faults].join('\n'))
  return faults.length === 0
}

/** Saves all pictures of a screen side by side, so that they can be seen at one glance. */
async function drawSheet(browser: Browser, pictures: Buffer[], path: string) {
  const page = await browser.newPage({ viewport: { width: pictures.length * 424 + 12, height: 939 } })
  const images = pictures.map((picture) => `<img src="data:image/png;base64,${picture.toString('base64')}">`)
  await page.setContent(
    `<body style="margin: 12px; display: flex; gap: 12px; align-items: start; background: gray">${images.join('')}`,
  )
  await page.screenshot({ path, fullPage: true })
  await page.close()
}
