import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { chromium } from 'playwright-core'
import { build, preview } from 'vite'
import { findChromium } from './chromium.js'

const src = resolve(import.meta.dirname, '../src')

// Only cross-origin isolated pages have a clock that is precise enough.
const headers = {
  'Cross-Origin-Opener-Policy': 'same-origin',
  'Cross-Origin-Embedder-Policy': 'require-corp',
}

/** Builds a module of `src` like the application, runs its `measure` function in Chromium, and returns the result. */
export async function measureInBrowser(module) {
  const folder = mkdtempSync(join(tmpdir(), 'bench-'))
  const outDir = join(folder, 'build')
  const common = { configFile: false, logLevel: 'error', build: { outDir } }
  await build({
    ...common,
    resolve: { alias: { '@': src } },
    oxc: { target: 'es2016' },
    worker: { format: 'es' },
    build: {
      outDir,
      rollupOptions: {
        input: join(src, module),
        preserveEntrySignatures: 'strict',
        output: { entryFileNames: 'bench.js' },
      },
    },
  })
  const server = await preview({ ...common, preview: { port: 0, host: '127.0.0.1', headers } })
  // A profile of its own on the disk: in a private window, files are written thirty times slower.
  const browser = await chromium.launchPersistentContext(join(folder, 'profile'), {
    executablePath: findChromium(),
  })
  try {
    const page = await browser.newPage()
    const [url] = server.resolvedUrls.local
    await page.route(`${url}bench`, (route) =>
      route.fulfill({ headers, contentType: 'text/html', body: '<title>Bench</title>' }),
    )
    await page.goto(`${url}bench`)
    return await page.evaluate(async () => (await import('/bench.js')).measure())
  } finally {
    await browser.close()
    await server.close()
    rmSync(folder, { recursive: true })
  }
}
