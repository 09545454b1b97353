import { coach } from '../../local_services/people/first_people'
import { makeNewKey } from '../phone/make_new_key'
import { openSecurity, tapTile } from '../phone/open_security'
import type { Phone } from '../phone/phone'
import { proveNumber, signIn } from '../phone/sign_in'
import { journey } from './journey'

async function writeBackupPassword(phone: Phone, field: string, password: string) {
  await phone.write(password, field)
  await phone.write(password, 'label.confirm_password')
}

async function recover(phone: Phone, password: string) {
  await phone.write(password, 'label.identity_backup_password')
  await phone.page.keyboard.press('Enter')
}

const atHome = (phone: Phone) => phone.find('button', 'label.open_menu').waitFor()

journey(
  'a user restores the key on other devices, and replaces it after forgetting the password',
  async ({ phone, takePhone }) => {
    await signIn(phone, coach)
    const tablet = await takePhone()
    await tablet.open()
    await proveNumber(tablet, coach)
    await tablet.see('errors.identity.web_no_backup')

    await openSecurity(phone)
    await tapTile(phone, 'label.e2ee_backup_create_title')
    await writeBackupPassword(phone, 'label.password', 'blue horse 7')
    await phone.tap('label.e2ee_backup_create_confirm')
    await phone.see('label.status_backed_up')

    await tablet.tap('label.identity_recover')
    await recover(tablet, 'brown horse 7')
    await tablet.see('errors.identity.wrong_backup_password')
    await tablet.restart()
    await recover(tablet, 'blue horse 7')
    await atHome(tablet)
    await tablet.restart()
    await atHome(tablet)

    const laptop = await takePhone()
    await laptop.open()
    await proveNumber(laptop, coach)
    await makeNewKey(laptop, 'green horse 8')

    // The first phone still has the old key. A backup of that key would replace the only backup of the new one.
    await tapTile(phone, 'label.e2ee_backup_change_title')
    await writeBackupPassword(phone, 'label.new_password', 'white horse 9')
    await phone.tap('label.e2ee_backup_change_confirm')
    await phone.see('errors.identity.changed_elsewhere')
    await recover(phone, 'green horse 8')
    await phone.find('heading', 'label.identity_recovery_title').waitFor({ state: 'detached' })
    await phone.tap('label.e2ee_backup_change_confirm')
    await phone.see('label.e2ee_backup_change_success')
  },
)
