import type { Phone } from './phone'

/** Replaces a key that is out of reach, and so leads from the recovery page to the home page. */
export async function makeNewKey(phone: Phone, password: string) {
  await phone.tap('label.identity_reset')
  await phone.write(password, 'label.identity_new_password')
  await phone.tap('label.identity_reset_confirm_loss', 'checkbox')
  await phone.tap('label.identity_reset_confirm')
  await phone.page
    .getByRole('dialog')
    .getByRole('button', { name: phone.words('label.identity_reset_confirm') })
    .tap()
  await phone.find('button', 'label.open_menu').waitFor()
}
