import type { Phone } from './phone'

/** From the home page to the question for the number of a further account. */
export async function addAccount(phone: Phone) {
  await phone.tap('label.open_menu')
  await phone.tap('drawer.switch_account')
  await phone.tap('label.add_account')
}
