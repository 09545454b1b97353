// Draws the icons of the installed application from public/icons/icon.svg. Run it after a change of the drawing.
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { chromium } from 'playwright-core'
import { findChromium } from './chromium.js'

const folder = resolve(import.meta.dirname, '../public/icons')
const drawing = readFileSync(resolve(folder, 'icon.svg'), 'utf8')
// Phones cut maskable icons into a shape of their own, so the background has to reach the edges.
const icons = [
  { file: 'icon-192.png', size: 192, ground: 'transparent' },
  { file: 'icon-512.png', size: 512, ground: 'transparent' },
  { file: 'maskable-192.png', size: 192, ground: '#00687a' },
  { file: 'maskable-512.png', size: 512, ground: '#00687a' },
  // For notifications in the status bar, where phones show only the shape of the icon.
  {
    file: 'badge-96.png',
    size: 96,
    ground: 'transparent',
    style: 'rect { display: none } path { stroke: #fff } path:last-of-type { fill: #fff }',
  },
]

const browser = await chromium.launch({ executablePath: findChromium() })
for (const { file, size, ground, style = '' } of icons) {
  const page = await browser.newPage({ viewport: { width: size, height: size } })
  await page.setContent(`<body style="margin: 0; background: ${ground}"><style>${style}</style>${drawing}`)
  await page.screenshot({ path: resolve(folder, file), omitBackground: true })
  await page.close()
}
await browser.close()
