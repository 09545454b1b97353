import type { Phone } from './phone'

interface Person {
  mobile: string
}

/** Starts the application and signs the person in. */
export async function signIn(phone: Phone, person: Person) {
  await phone.open()
  await proveNumber(phone, person)
  await phone.find('button', 'label.open_menu').waitFor()
}

/** Signs in with the phone number and the code. Which page follows depends on the account. */
export async function proveNumber(phone: Phone, { mobile }: Person) {
  // For a new account, this request fails, because there is no key yet.
  phone.expectError('/UserIdentity/PrivateKey')
  await phone.write(mobile.replace('+98', ''), 'label.phone_number')
  await phone.tap('label.continue')
  await phone.see('label.enter_verification_code')
  await phone.write(String(phone.services.lastCode(mobile)), 'label.verification_code')
}

/** Signs up a new user who has nothing but a name. The application has to be open. */
export async function signUp(phone: Phone, { mobile = '+989121112233', name = 'نگار صالحی' } = {}) {
  await proveNumber(phone, { mobile })
  await phone.write(name, 'label.chat_display_name')
  for (const step of ['continue', 'skip', 'skip'] as const) await phone.tap(`profile_onboarding.${step}`)
}
