import type { Phone } from './phone'

/** Leads there from the home page, through the drawer. */
export async function openAccountManagement(phone: Phone) {
  await phone.tap('label.open_menu')
  await phone.tap('label.settings')
  await phone.see('label.delete_account')
}
