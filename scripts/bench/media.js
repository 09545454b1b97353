// Prints how fast files are sealed and opened on disk, against the browser's bare cipher on the same pieces.
import { measureInBrowser } from '../measure_in_browser.js'

const rates = await measureInBrowser('infrastructure/adapters/media/bench/seal_file.ts')
for (const [what, { media, bare }] of Object.entries(rates)) {
  const ratio = (media / bare).toFixed(2)
  console.log(
    `${what} a file of 50 MB: ${ratio} times the bare cipher's rate (goal: over 0.8; ${media} MB/s)`,
  )
}
