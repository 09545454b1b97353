import { friend } from '../../local_services/people/first_people'
import { tapTile } from './open_security'
import type { Phone } from './phone'

/** Leads from the home page to the user's own profile, through the drawer. */
export async function openOwnProfile(phone: Phone) {
  await phone.tap('label.open_menu')
  await tapTile(phone, 'drawer.current_account')
  await phone.see('label.additional_information')
}

/** Leads from the home page to the friend's profile, through the chat, which needs at least one message. */
export async function openFriendsProfile(phone: Phone) {
  await phone.tap('label.chats')
  await tapTile(phone, friend.name)
  await phone.find('textbox', 'label.message').waitFor()
  await tapTile(phone, friend.name)
  await phone.see('label.show_messaging_page')
}
