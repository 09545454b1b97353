import { athlete, coach } from '../../local_services/people/first_people'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

async function inbox(phone: Phone, person: { mobile: string }) {
  await signIn(phone, person)
  await phone.tap('label.open_menu')
  await phone.tap('notifications.title')
  await phone.see('brand.name')
}

export const screens: Screens = {
  notifications_drawer: async (phone) => {
    await signIn(phone, coach)
    await phone.tap('label.open_menu')
    await phone.see('notifications.title')
    await phone.settle()
  },
  notifications: (phone) => inbox(phone, athlete),
  notifications_announcements: async (phone) => {
    await inbox(phone, athlete)
    await phone.tap('notifications.announcements', 'tab')
    await phone.settle()
  },
  notifications_entry: async (phone) => {
    await inbox(phone, coach)
    await phone.page
      .getByRole('button')
      .filter({ hasText: /کاوه|Kav/ })
      .tap()
    await phone.see('notifications.close')
  },
}
