/*
 * Shows the list of chats when it is full, with one row selected, and empty.
 */
import { coach, friend } from '../../local_services/people/first_people'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

async function chats(phone: Phone) {
  await signIn(phone, coach)
  const { residents } = phone.services
  residents.fillInbox(coach.id, { people: 40, messages: 90 })
  // Sent after the inbox is filled, so it is the newest message, and seeing it shows that the list
  // has arrived.
  residents.say(coach.id, 'قرار فردا سر جایش است؟')
  await phone.tap('label.chats')
  await phone.see('قرار فردا سر جایش است؟')
}

export const screens: Screens = {
  chats,
  chats_selected: async (phone) => {
    await chats(phone)
    const row = phone.find('button', friend.name, { exact: false })
    // A right click selects the row, where a tap would open the chat.
    await row.click({ button: 'right' })
    await phone.see('label.selected')
  },
  chats_empty: async (phone) => {
    await signIn(phone, coach)
    await phone.tap('label.chats')
    await phone.see('chat.empty.title')
  },
}
