import { tapTile } from './open_security'
import type { Phone } from './phone'

/** From the home page of a person to the question for the number of a further account. */
export async function addAccount(phone: Phone, person: { name: string }) {
  await phone.tap('label.open_menu')
  await tapTile(phone, person.name)
  await phone.tap('label.add_account')
}
