import { appendFile, cp, mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { build } from 'vite'
import { afterAll, beforeAll, expect, inject } from 'vitest'
import { coach } from '../../local_services/people/first_people'
import { serviceWorker } from '../../scripts/build/service_worker'
import { tapTile } from '../phone/open_security'
import { type ServedClient, serveClient } from '../phone/serve_client'
import { signIn } from '../phone/sign_in'
import { journey } from './journey'

journey('the phone can install the application, in its own colours', async ({ phone }) => {
  await phone.open()
  await phone.canStartOffline()
  const tools = await phone.page.context().newCDPSession(phone.page)
  const { errors, data = '' } = await tools.send('Page.getAppManifest')
  expect(errors).toEqual([])
  const { installabilityErrors } = await tools.send('Page.getInstallabilityErrors')
  expect(installabilityErrors.map(({ errorId }) => errorId)).toEqual(['in-incognito'])

  const surface = await phone.page.evaluate(() => {
    const colours = getComputedStyle(document.documentElement).getPropertyValue('--surface')
    const bars = document.querySelectorAll<HTMLMetaElement>('meta[name=theme-color]')
    const beforeTheFirstPage = document.querySelector('head style')?.textContent
    return { colours, beforeTheFirstPage, bars: [...bars].map(({ content }) => content) }
  })
  expect(surface.colours).toBe(`light-dark(${surface.bars.join()})`)
  expect(surface.beforeTheFirstPage).toContain(`background:${surface.colours}`)
  expect(JSON.parse(data)).toMatchObject({ theme_color: surface.bars[0], background_color: surface.bars[0] })
})

journey('a signed-in user can open the application without a network', async ({ takePhone }) => {
  const services = await serveClient(inject('clientFolder'))
  const phone = await takePhone({ services })
  await signIn(phone, coach)
  await phone.canStartOffline()
  await services.close()
  phone.expectError('ERR_CONNECTION_REFUSED')
  await phone.restart()
  await phone.tap('label.open_menu')
  await phone.see(coach.name)
})

journey('a page whose code cannot be loaded says so, and offers a way back', async ({ phone }) => {
  phone.expectError('profile_pages-')
  // Starts no service worker, because it would load the page's code before its first use.
  await phone.page.addInitScript(() => {
    Object.assign(navigator.serviceWorker, { register: async () => undefined })
  })
  await phone.page.route('**/assets/profile_pages-*.js', (route) => route.abort())
  await signIn(phone, coach)
  await phone.tap('label.open_menu')
  await tapTile(phone, 'drawer.current_account')
  await phone.see('label.problem_has_occurred')
  await phone.tap('label.back')
  await phone.tap('label.open_menu')
})

journey('a version that is too old is replaced once a newer one is on the phone', async ({ takePhone }) => {
  const served = await mkdtemp(join(tmpdir(), 'tavora-update-'))
  await cp(inject('clientFolder'), served, { recursive: true })
  const services = await serveClient(served)
  const phone = await takePhone({ services })
  await phone.open()
  await phone.canStartOffline()
  services.services.faults.order({
    method: 'GET',
    path: '/platform/api/v1/AppVersions/check',
    times: 2,
    answer: {
      status: 200,
      body: { latestVersionName: '2.0.0', latestVersionCode: 2, minSupportedVersionCode: 2 },
    },
  })
  await phone.restart()
  await phone.tap('label.update_now')
  await phone.see('label.update_not_here_yet')
  await phone.tap('label.update_later')
  await phone.find('textbox', 'label.phone_number').waitFor()

  await appendFile(join(served, 'service_worker.js'), '\n// the next version')
  await phone.restart()
  // The next version waits until the old service worker stops, which never happens by itself while a test watches it.
  const watched = await phone.page.context().newCDPSession(phone.page)
  await watched.send('ServiceWorker.enable')
  phone.expectError('ERR_FAILED')
  // In the end, the application has reloaded by itself, and the service reports that it is up to date.
  const waiting = phone.find('button', 'label.update_now').and(phone.page.locator(':disabled'))
  const hasBegunAnew = async () => {
    const type = await phone.page.evaluate(() => performance.getEntriesByType('navigation')[0]?.toJSON().type)
    const isWaiting = type !== 'reload' && (await waiting.isVisible())
    if (isWaiting) await watched.send('ServiceWorker.stopAllWorkers')
    return type
  }
  await expect.poll(hasBegunAnew, { interval: 3_000, timeout: 60_000 }).toBe('reload')
  await phone.find('textbox', 'label.phone_number').waitFor()
  phone.expectError('ERR_CONNECTION_REFUSED')
  await services.close()
  await rm(served, { recursive: true })
})

let folder: string
let services: ServedClient

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'tavora-versions-'))
  const root = resolve(import.meta.dirname, 'small_application')
  for (const version of ['Version 1', 'Version 2']) {
    await build({
      root,
      configFile: false,
      // The service worker reads the URL of the file service from these settings.
      envDir: resolve('.'),
      envPrefix: 'TAVORA_',
      logLevel: 'error',
      plugins: [serviceWorker({ rare: /rare/ })],
      resolve: { alias: { '@': resolve('src') } },
      define: { 'import.meta.env.TAVORA_VERSION': JSON.stringify(version) },
      build: { outDir: join(folder, version), target: 'es2022' },
    })
  }
  await deploy('Version 1')
  services = await serveClient(join(folder, 'served'))
})

afterAll(async () => {
  await services.close()
  await rm(folder, { recursive: true })
})

/** Replaces the served files as web hosts do: those of the previous version are gone. */
async function deploy(version: string) {
  await rm(join(folder, 'served'), { recursive: true, force: true })
  await cp(join(folder, version), join(folder, 'served'), { recursive: true })
}

journey(
  'a new version does not change the running page, but is used at the next start',
  async ({ takePhone }) => {
    await deploy('Version 1')
    const phone = await takePhone({ services })
    await phone.open()
    await phone.canStartOffline()
    await deploy('Version 2')
    await phone.page.reload()
    await phone.see('Version 1')
    await phone.page.locator('button:enabled', { hasText: 'Update' }).waitFor()
    await phone.tap('More')
    await phone.see('More of Version 1')

    await phone.restart()
    await phone.see('Version 2')
  },
)

journey('a new version is applied in all windows when the user asks for it in one', async ({ takePhone }) => {
  await deploy('Version 1')
  const phone = await takePhone({ services })
  await phone.open()
  await phone.canStartOffline()
  const other = await phone.page.context().newPage()
  await other.goto('/')
  await deploy('Version 2')
  await phone.page.reload()
  await phone.tap('Update')
  await phone.see('Version 2')
  await other.getByText('Version 2').waitFor()
})

journey('a file that few phones need is stored when it is first used', async ({ takePhone }) => {
  await deploy('Version 1')
  const phone = await takePhone({ services })
  await phone.open()
  const startAndTap = async () => {
    await phone.page.reload()
    await phone.tap('Rare')
  }
  phone.expectError('net::ERR_FAILED')
  await phone.goOffline()
  await startAndTap()
  await phone.see('Not there')
  await phone.goOnline()
  await startAndTap()
  await phone.see('Rarely seen')
  await phone.goOffline()
  await startAndTap()
  await phone.see('Rarely seen')
})

journey('a version whose files are incomplete is not installed', async ({ takePhone }) => {
  await deploy('Version 1')
  const phone = await takePhone({ services })
  await phone.open()
  await phone.canStartOffline()
  await deploy('Version 2')
  await cp(join(folder, 'Version 1/index.html'), join(folder, 'served/index.html'))
  const outcome = await phone.page.evaluate(async () => {
    const registration = await navigator.serviceWorker.ready
    const found = (await registration.update()).installing
    return new Promise((done) => found?.addEventListener('statechange', () => done(found.state)))
  })
  expect(outcome).toBe('redundant')
})
