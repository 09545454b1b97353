import { athlete } from '../../local_services/people/first_people'
import { openSecurity, tapTile } from '../phone/open_security'
import { proveNumber } from '../phone/sign_in'
import { journeyAtHome } from './journey'

journeyAtHome(
  'a user protects an account with a password, and signs out a lost device',
  async ({ takePhone }) => {
    const phone = await takePhone({ of: athlete })
    await phone.open()
    await openSecurity(phone)
    await tapTile(phone, 'label.two_factor_auth_title')
    await phone.write('secret', 'label.new_password')
    await phone.write('secret ', 'label.confirm_password')
    await phone.write('someone@mail.example', 'label.recovery_email')
    await phone.tap('label.enable_and_activate')
    await phone.see('label.password_mismatch')
    await phone.write('secret', 'label.confirm_password')
    // The user leaves the page while the password is being saved, and still sees the result.
    const path = '/security/api/v1/User/UpdateTwoStepVerification'
    phone.services.faults.order({ method: 'PUT', path, delay: 1000 })
    await phone.tap('label.enable_and_activate')
    await phone.back()
    await phone.page.getByText(phone.words('label.active'), { exact: true }).waitFor()

    const lost = await takePhone()
    await lost.open()
    await proveNumber(lost, athlete)
    await lost.page.getByPlaceholder(lost.words('label.enter_your_password')).fill('secret')
    await lost.tap('label.verify')
    await lost.see('label.identity_no_backup_notice')

    await tapTile(phone, 'sessions.title')
    const others = phone.page
      .getByRole('listitem')
      .filter({ visible: true, hasNotText: phone.words('sessions.current') })
    await others.getByRole('button').tap()
    await phone.see('sessions.confirm_other')
    await phone.tap('sessions.revoke')
    await others.waitFor({ state: 'detached' })
    await lost.restart()
    await lost.see('label.enter_phone_number')

    await phone.back()
    await tapTile(phone, 'label.two_factor_auth_title')
    await phone.write('a guess', 'label.current_password')
    await phone.tap('label.disable')
    await phone.see('errors.current_password_invalid')
    await phone.write('secret', 'label.current_password')
    await phone.tap('label.disable')
    await phone.see('label.two_factor_disabled')
  },
)
