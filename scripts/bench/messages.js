// Compares reading a chat of 200,000 messages with one of 200, and storing messages with the bare engine.
import { measureInBrowser } from '../measure_in_browser.js'

const found = await measureInBrowser('infrastructure/database/bench/measure_messages.ts')
const report = (what, time, unit, than, goal) =>
  console.log(
    `${what}: ${(time / unit).toFixed(2)} times ${than} (goal: under ${goal}; ${time.toFixed(2)} ms)`,
  )
report('Newest 30 of 200,000 messages', ...found.newest, 'as in a chat of 200', 1.3)
report('A page from their middle', ...found.middle, 'as in a chat of 200', 1.3)
report('Storing 100 received messages', found.layer, found.bare, 'the bare engine', 2)
