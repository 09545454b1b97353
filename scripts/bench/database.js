// Prints how long it takes to read a page of messages through the database layer, compared with the bare engine.
import { measureInBrowser } from '../measure_in_browser.js'

const { layer, bare } = await measureInBrowser('platform/database/bench/read_page.ts')
console.log(
  `30 of 20,000 messages: ${(layer / bare).toFixed(2)} times the bare engine (goal: under 1.5; ${layer.toFixed(2)} ms)`,
)
