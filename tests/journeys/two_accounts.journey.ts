import { athlete, coach } from '../../local_services/people/first_people'
import { addAccount } from '../phone/add_account'
import { openAccountManagement } from '../phone/open_account_management'
import { tapTile } from '../phone/open_security'
import { proveNumber, signIn } from '../phone/sign_in'
import { journey } from './journey'

journey('two accounts share a phone, and signing one out does not disturb the other', async ({ phone }) => {
  await signIn(phone, coach)
  await addAccount(phone)
  await proveNumber(phone, athlete)
  await phone.tap('label.open_menu')
  await phone.tap('drawer.switch_account')
  await tapTile(phone, coach.name)

  // The drawer of the chosen account opens by itself, once.
  await phone.see('drawer.current_account')
  await phone.page.getByRole('button', { name: athlete.name }).waitFor({ state: 'detached' })
  await phone.page.getByRole('button', { name: coach.name }).waitFor()
  await phone.back()

  // The service ends one of the two sign-ins, and the phone hears of it at once.
  phone.services.faults.order({
    method: 'POST',
    path: '/security/api/v1/User/RefreshToken',
    answer: { status: 401 },
  })
  phone.services.expireTokens(coach.id)
  await phone.page.getByRole('alert').filter({ hasText: coach.mobile }).waitFor()
  phone.services.expireTokens(athlete.id)

  await phone.restart()
  await openAccountManagement(phone)
  await phone.see(athlete.name)
  await tapTile(phone, 'label.logout')
  await phone.see('label.logout_confirm')
  await phone.tap('label.logout')
  await phone.see('label.enter_phone_number')
})
