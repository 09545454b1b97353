import { coach } from '../../local_services/people/first_people'
import type { Phone } from '../phone/phone'
import { proveNumber, signIn } from '../phone/sign_in'
import type { Screens } from './look'

async function settings(phone: Phone) {
  await signIn(phone, coach)
  await phone.tap('label.settings')
}

export const screens: Screens = {
  onboarding_name: async (phone) => {
    await phone.open()
    await proveNumber(phone, { mobile: '+989121112233' })
    await phone.see('profile_onboarding.name')
  },
  settings,
  settings_language: async (phone) => {
    await settings(phone)
    await phone.page.getByRole('button', { name: phone.words('label.language') }).tap()
    await phone.see('label.select_language')
  },
}
