import type { Phone } from './phone'

/** Leads from the home page to the security settings of the account. */
export async function openSecurity(phone: Phone) {
  await phone.tap('label.settings')
  await tapTile(phone, 'label.account_management')
  await tapTile(phone, 'label.security_and_privacy')
  await phone.find('heading', 'label.security_settings_title').waitFor()
}

/** Taps a tile whose text only has to contain the title. */
export async function tapTile(phone: Phone, title: string) {
  await phone.find('button', title, { exact: false }).tap()
}
