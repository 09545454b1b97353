import { coach } from '../../local_services/people/first_people'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

async function drawer(phone: Phone) {
  await signIn(phone, coach)
  await phone.tap('label.open_menu')
  await phone.see('drawer.current_account')
}

async function accountManagement(phone: Phone) {
  await drawer(phone)
  await phone.page
    .getByRole('dialog')
    .getByRole('button', { name: phone.words('label.settings') })
    .tap()
  await phone.see('label.change_phone_number')
}

async function changePhone(phone: Phone) {
  await accountManagement(phone)
  await phone.page.getByRole('button', { name: phone.words('label.change_phone_number') }).tap()
  await phone.see('label.current_phone_number')
}

export const screens: Screens = {
  drawer,
  account_management: accountManagement,
  change_phone: changePhone,
}
