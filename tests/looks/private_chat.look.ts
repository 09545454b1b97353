import { coach, friend } from '../../local_services/people/first_people'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

async function privateChat(phone: Phone) {
  await signIn(phone, coach)
  const { residents } = phone.services
  residents.say(coach.id, 'سلام! برنامه این هفته را دیدی؟')
  await phone.tap('label.chats')
  await phone.page.getByRole('button', { name: friend.name }).tap()
  await phone.find('textbox', 'label.message').waitFor()
  await phone.write('بله، دیدم.\nThursday is fine for me.', 'label.message')
  await phone.tap('label.send')
  await phone.see('Thursday is fine for me.')
}

export const screens: Screens = {
  private_chat: privateChat,
}
