import { tapTile } from './open_security'
import type { Phone } from './phone'

/** From the home page to the own sports profile. */
export async function openSportsProfile(phone: Phone) {
  await phone.tap('label.open_menu')
  await tapTile(phone, 'label.current_workspace')
  await phone.see('sports.profile.statistics')
}

/** From the home page to those who want to work together. */
export async function openRequests(phone: Phone) {
  await phone.tap('label.open_menu')
  await phone.tap('label.workspace_requests')
  await phone.find('heading', 'label.workspace_requests').waitFor()
}
