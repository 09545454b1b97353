// Prints how fast files on the disk are encrypted and decrypted, compared with the browser's cipher alone.
import { measureInBrowser } from '../measure_in_browser.js'

const { sealing, opening } = await measureInBrowser('infrastructure/media/bench/seal_file.ts')
const report = (what, ratio) =>
  console.log(`${what} a file of 50 MB: ${ratio.toFixed(2)} times the bare cipher's rate (goal: over 0.8)`)
report('Sealing', sealing)
report('Opening', opening)
