/*
 * Shows the security page, the backup of the encryption key, and what happens when an account
 * already has a key from another phone. fromSecurity makes the looks that are one tile away from
 * the security page. For the recovery looks, makeKeyElsewhere talks to the services directly
 * through a TestClient, while the phone under view goes through the app. That key must exist
 * before the coach's number is proved on the phone.
 */
import { athlete, coach } from '../../local_services/people/first_people'
import { security as securityService, TestClient } from '../../local_services/test_client'
import { addAccount } from '../phone/add_account'
import { openSecurity, tapTile } from '../phone/open_security'
import type { Phone } from '../phone/phone'
import { proveNumber, signIn } from '../phone/sign_in'
import type { Screens } from './look'

async function security(phone: Phone) {
  await signIn(phone, coach)
  await openSecurity(phone)
}

const fromSecurity = (tile: string, heading: string) => async (phone: Phone) => {
  await security(phone)
  await tapTile(phone, tile)
  await phone.see(heading)
}

/**
 * Creates a backup first, because the tile for changing it is used after the status says that one
 * exists. The password is written twice, and both fields need the same text.
 */
async function changeKeyBackup(phone: Phone) {
  await fromSecurity('label.e2ee_backup_create_title', 'label.e2ee_backup_security_note')(phone)
  await phone.write('blue horse 7!', 'label.password')
  await phone.write('blue horse 7!', 'label.confirm_password')
  await phone.tap('label.e2ee_backup_create_confirm')
  await phone.see('label.status_backed_up')
  await tapTile(phone, 'label.e2ee_backup_change_title')
  await phone.tap('label.e2ee_rotate_key_title', 'switch')
}

/** Registers a key for the coach, as if it was created on another phone. */
async function makeKeyElsewhere(phone: Phone, { hasBackup }: { hasBackup: boolean }) {
  // The page must already be open: a blank page has the origin "null", with which the client could
  // not reach the services. Both callers see to this, one by signing in and the other by
  // phone.open.
  const { origin } = new URL(phone.page.url())
  const elsewhere = new TestClient({ origin, services: phone.services, close: async () => {} })
  await elsewhere.verify(coach.mobile)
  // 32 characters become 44 in base64, as each group of up to three bytes gives four characters.
  // The same string serves as the public key, the encrypted private key and the salt, since these
  // looks stop before a backup is opened.
  const key = btoa('k'.repeat(32))
  await elsewhere.request('POST', `${securityService}/UserIdentity/Create`, { publicKey: key })
  // Decides which look the coach meets: recovery with a backup, or the notice that there is none.
  if (hasBackup) {
    const backup = { encryptedPrivateKey: key, salt: key }
    await elsewhere.request('PUT', `${securityService}/UserIdentity/EncryptedPrivateKey`, backup)
  }
}

/**
 * The athlete is the first account, so the phone still has a working account while the coach's
 * waits for its key.
 */
async function recoverSecondAccount(phone: Phone) {
  await signIn(phone, athlete)
  await makeKeyElsewhere(phone, { hasBackup: true })
  await addAccount(phone)
  await proveNumber(phone, coach)
  await phone.find('button', 'drawer.switch_account').waitFor()
}

export const screens: Screens = {
  security,
  key_backup: fromSecurity('label.e2ee_backup_create_title', 'label.e2ee_backup_security_note'),
  key_backup_change: changeKeyBackup,
  two_step: fromSecurity('label.two_factor_auth_title', 'label.enable_account'),
  device_sessions: fromSecurity('sessions.title', 'sessions.last_login'),
  identity_recovery: recoverSecondAccount,
  identity_recovery_accounts: async (phone) => {
    await recoverSecondAccount(phone)
    await phone.tap('drawer.switch_account')
    await phone.see(athlete.name)
  },
  identity_reset: async (phone) => {
    await phone.open()
    await makeKeyElsewhere(phone, { hasBackup: false })
    await proveNumber(phone, coach)
    await phone.see('label.identity_no_backup_notice')
  },
}
