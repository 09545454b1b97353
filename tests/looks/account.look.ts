/*
 * Leads to the screens for switching accounts, logging out, changing the phone number and deleting
 * the account. The helpers form chains that start with signing in: each calls the one before it
 * and goes one step further, so a change to an early step affects all screens behind it. Each way
 * ends by waiting for something that only its own screen is expected to show.
 */
import { coach } from '../../local_services/people/first_people'
import { openAccountManagement } from '../phone/open_account_management'
import { tapTile } from '../phone/open_security'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

/**
 * Serves both as the number to write and as the key under which the second code is looked up.
 */
const newMobile = '+989123334455'

async function drawer(phone: Phone) {
  await signIn(phone, coach)
  await phone.tap('label.open_menu')
  await phone.see('drawer.current_account')
}

async function accountManagement(phone: Phone) {
  await signIn(phone, coach)
  await openAccountManagement(phone)
}

async function changePhone(phone: Phone) {
  await accountManagement(phone)
  await tapTile(phone, 'label.change_phone_number')
  await phone.see('label.current_phone_number')
}

async function confirmCurrentPhone(phone: Phone) {
  await changePhone(phone)
  await phone.write(newMobile, 'label.phone_number')
  await phone.tap('label.send_code')
  await phone.see('label.confirm_current_phone')
}

async function confirmNewPhone(phone: Phone) {
  await confirmCurrentPhone(phone)
  // The first code went to the current number, so it is looked up by the coach's mobile. Writing
  // it is enough to go on, without a tap.
  await phone.write(String(phone.services.lastCode(coach.mobile)), 'label.verification_code')
  await phone.see('label.confirm_new_phone')
}

async function deleteAccount(phone: Phone) {
  await accountManagement(phone)
  await tapTile(phone, 'label.delete_account')
  await phone.see('label.delete_account_warning')
}

export const screens: Screens = {
  drawer,
  drawer_accounts: async (phone) => {
    await drawer(phone)
    await phone.tap('drawer.switch_account')
    await phone.see('label.add_account')
  },
  account_management: accountManagement,
  log_out: async (phone) => {
    await accountManagement(phone)
    await tapTile(phone, 'label.logout')
    await phone.see('label.logout_confirm')
  },
  change_phone: changePhone,
  change_phone_current_code: confirmCurrentPhone,
  change_phone_new_code: confirmNewPhone,
  change_phone_done: async (phone) => {
    await confirmNewPhone(phone)
    // This code went to the new number. Looking it up by the old one would find the code that has
    // been used already.
    await phone.write(String(phone.services.lastCode(newMobile)), 'label.verification_code')
    await phone.find('button', 'label.ok').waitFor()
  },
  delete_account: deleteAccount,
  // Asks for the code but does not write it, so the account is not deleted.
  delete_account_code: async (phone) => {
    await deleteAccount(phone)
    await phone.tap('label.send_code')
    await phone.see('label.delete_account_enter_code')
  },
  account_deactivated: async (phone) => {
    await accountManagement(phone)
    await tapTile(phone, 'label.delete_account')
    await phone.find('button', 'label.send_code').waitFor()
    // The tokens expire only now, because the way to this page needs valid ones. With the refresh
    // answered by 401, the phone cannot get new ones and has to show why.
    phone.services.expireTokens(coach.id)
    phone.services.faults.order({
      method: 'POST',
      path: '/security/api/v1/User/RefreshToken',
      answer: { status: 401, body: { code: 'security.authentication.account_deactivated' } },
    })
    // The next request finds out that the account was deactivated.
    await phone.see('errors.account_deactivated')
  },
}
