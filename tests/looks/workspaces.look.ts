import { athlete, coach } from '../../local_services/people/first_people'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

async function workspaces(phone: Phone, person: { mobile: string }) {
  await signIn(phone, person)
  await phone.tap('label.open_menu')
  await phone.tap('drawer.switch_workspace')
  await phone.see('label.join_workspace')
}

export const screens: Screens = {
  workspaces: (phone) => workspaces(phone, coach),
  home_expired: async (phone) => {
    await workspaces(phone, athlete)
    await phone.page.getByRole('button', { name: phone.words('drawer.history_only') }).click()
    await phone.back()
    await phone.see('sports.subscription.renew')
  },
}
