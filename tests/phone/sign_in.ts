import type { Phone } from './phone'

/** From the question for the number to the account's home page. */
export async function signIn(phone: Phone, { mobile }: { mobile: string }) {
  await phone.write(mobile.replace('+98', ''), 'label.phone_number')
  await phone.tap('label.continue')
  await phone.see('label.enter_verification_code')
  await phone.write(String(phone.services.lastCode(mobile)), 'label.verification_code')
  await phone.find('button', 'label.open_menu').waitFor()
}
