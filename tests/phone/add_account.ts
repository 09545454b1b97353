import type { Phone } from './phone'

/** Leads from the home page to the sign-in of a further account. */
export async function addAccount(phone: Phone) {
  await phone.tap('label.open_menu')
  await phone.tap('drawer.switch_account')
  await phone.tap('label.add_account')
}
