import type { Phone } from './phone'

/** Leads from the home page to the account management, through the drawer. */
export async function openAccountManagement(phone: Phone) {
  await phone.tap('label.open_menu')
  await phone.tap('label.settings')
  await phone.see('label.delete_account')
}
