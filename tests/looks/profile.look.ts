import { coach } from '../../local_services/people/first_people'
import { openSecurity, tapTile } from '../phone/open_security'
import type { Phone } from '../phone/phone'
import { proveNumber, signIn } from '../phone/sign_in'
import type { Screens } from './look'

async function settings(phone: Phone) {
  await signIn(phone, coach)
  await phone.tap('label.settings')
}

async function ownProfile(phone: Phone) {
  await signIn(phone, coach)
  await phone.tap('label.open_menu')
  await tapTile(phone, 'drawer.current_account')
  await phone.see('label.additional_information')
}

const fromProfile = (tile: string, words: string) => async (phone: Phone) => {
  await ownProfile(phone)
  await tapTile(phone, tile)
  await phone.see(words)
}

const information = fromProfile('label.additional_information', 'label.identity_information')

export const screens: Screens = {
  profile: ownProfile,
  profile_menu: async (phone) => {
    await ownProfile(phone)
    await phone.tap('label.menu')
    await phone.see('profile.delete_photo')
  },
  profile_user_name: fromProfile('label.username', 'label.username_description'),
  profile_information: information,
  profile_privacy: async (phone) => {
    await information(phone)
    await phone.tap('profile_privacy.title')
    await phone.see('profile_privacy.explanation')
  },
  blocked_users: async (phone) => {
    await signIn(phone, coach)
    await openSecurity(phone)
    await tapTile(phone, 'label.blocked_users')
    await phone.see('label.no_blocked_users')
  },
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
