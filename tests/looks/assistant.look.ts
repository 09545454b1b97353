/*
 * Shows the assistant before a request, with a written request, and with a faulty and a valid
 * answer. Both answers are made from the example program inside the request text, so they follow
 * the format that the application itself asks for.
 */
import { coach } from '../../local_services/people/first_people'
import { exampleIn, giveAnswer, openAssistant, writeRequest } from '../phone/ask_assistant'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

async function open(phone: Phone) {
  await signIn(phone, coach)
  await openAssistant(phone)
}

async function ask(phone: Phone) {
  await open(phone)
  return exampleIn(await writeRequest(phone, 'هشت هفته قدرت برای مبتدی‌ها، سه روز در هفته، فقط با دمبل.'))
}

export const screens: Screens = {
  assistant_empty: open,
  async assistant_request(phone) {
    await ask(phone)
    // Skips whatever lies inside an inert part of the page, which cannot be tapped, and opens the
    // first collapsed section.
    await phone.page.locator('[aria-expanded="false"]:not([inert] *)').first().tap()
    await phone.settle()
  },
  async assistant_faults(phone) {
    const program = await ask(phone)
    // Keeps the first session but moves it to day 9 and puts a text in place of its sections, so
    // that the check has faults to show.
    const sessions = [{ ...program.sessions[0], dayOfWeek: 9, sections: 'none' }]
    await giveAnswer(phone, JSON.stringify({ ...program, repeatWeeks: 6, sessions }, null, 2))
    await phone.see('workout.ai.error.schedule')
    await phone.settle()
  },
  async assistant_ready(phone) {
    await giveAnswer(phone, JSON.stringify(await ask(phone), null, 2))
    await phone.see('workout.ai.valid')
  },
}
