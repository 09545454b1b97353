// Prints how long it takes to read a page of a list with 5,000 chats, compared with a list of 50.
import { measureInBrowser } from '../measure_in_browser.js'

const found = await measureInBrowser('infrastructure/database/bench/measure_chats.ts')
const report = (what, [time, unit]) =>
  console.log(
    `${what} of 5,000 chats: ${(time / unit).toFixed(2)} times as of 50 (goal: under 1.3; ${time.toFixed(2)} ms)`,
  )
report('First page', found.first)
report('A page from the middle', found.middle)
