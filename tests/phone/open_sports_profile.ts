import { tapTile } from './open_security'
import type { Phone } from './phone'

/** Leads from the home page to the user's own sports profile. */
export async function openSportsProfile(phone: Phone) {
  await phone.tap('label.open_menu')
  await tapTile(phone, 'label.current_workspace')
  await phone.see('sports.profile.statistics')
}

/** Leads from the home page to the requests of people who want to work together. */
export async function openRequests(phone: Phone) {
  await phone.tap('label.open_menu')
  await phone.tap('label.workspace_requests')
  await phone.find('heading', 'label.workspace_requests').waitFor()
}
