/*
 * Leads to the help page, to the form for a new support request, and to the form for reporting a
 * message. The report starts in a chat and not on the help page.
 */
import { coach, friend } from '../../local_services/people/first_people'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

async function help(phone: Phone) {
  await signIn(phone, coach)
  await phone.tap('label.settings')
  await phone.tap('help.title')
  await phone.see('help.newSupport')
}

export const screens: Screens = {
  help,
  help_support: async (phone) => {
    await help(phone)
    await phone.tap('help.newSupport')
    await phone.see('label.submit')
  },
  help_report: async (phone) => {
    await signIn(phone, coach)
    // Said by the friend before the chats are opened, so there is a message to report.
    phone.services.residents.say(coach.id, 'برنده شدید! همین حالا روی پیوند بزنید.')
    await phone.tap('label.chats')
    await phone.find('button', friend.name, { exact: false }).tap()
    // A right click near the upper left corner of the message opens its menu.
    await phone.page
      .getByRole('article')
      .first()
      .click({ button: 'right', position: { x: 60, y: 20 } })
    await phone.tap('help.reportMessage', 'menuitem')
    await phone.see('help.disclosure')
  },
}
