// Prints how long a page of messages takes through the database layer, against the bare engine.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { chromium } from 'playwright-core'
import { build, preview } from 'vite'
import { findChromium } from '../chromium.js'

const src = resolve(import.meta.dirname, '../../src')
const outDir = mkdtempSync(join(tmpdir(), 'bench-'))
const common = { configFile: false, logLevel: 'error', build: { outDir } }

await build({
  ...common,
  resolve: { alias: { '@': src } },
  oxc: { target: 'es2016' },
  worker: { format: 'es' },
  build: {
    outDir,
    rollupOptions: {
      input: join(src, 'platform/database/bench/read_page.ts'),
      preserveEntrySignatures: 'strict',
      output: { entryFileNames: 'bench.js' },
    },
  },
})
// Only an isolated page has a clock that is fine enough.
const headers = {
  'Cross-Origin-Opener-Policy': 'same-origin',
  'Cross-Origin-Embedder-Policy': 'require-corp',
}
const server = await preview({ ...common, preview: { port: 0, host: '127.0.0.1', headers } })
const browser = await chromium.launch({ executablePath: findChromium() })
try {
  const page = await browser.newPage()
  const [url] = server.resolvedUrls.local
  await page.route(`${url}bench`, (route) =>
    route.fulfill({ headers, contentType: 'text/html', body: '<title>Bench</title>' }),
  )
  await page.goto(`${url}bench`)
  const { layer, bare } = await page.evaluate(async () => (await import('/bench.js')).measure())
  console.log(
    `30 of 20,000 messages: ${(layer / bare).toFixed(2)} times the bare engine (goal: under 1.5; ${layer.toFixed(2)} ms)`,
  )
} finally {
  await browser.close()
  await server.close()
  rmSync(outDir, { recursive: true })
}
