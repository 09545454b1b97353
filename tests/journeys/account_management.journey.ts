import { coach } from '../../local_services/people/first_people'
import { openAccountManagement } from '../phone/open_account_management'
import { tapTile } from '../phone/open_security'
import { journeyAtHome } from './journey'

journeyAtHome('a user changes the phone number and then deletes the account', async ({ takePhone }) => {
  const phone = await takePhone({ of: coach })
  await phone.open()
  const newMobile = '+989123334455'
  const writeCodeOf = (mobile: string) =>
    phone.write(String(phone.services.lastCode(mobile)), 'label.verification_code')
  await openAccountManagement(phone)
  await tapTile(phone, 'label.change_phone_number')
  await phone.write(newMobile, 'label.phone_number')
  await phone.tap('label.send_code')
  await phone.see('label.confirm_current_phone')
  await phone.write('000000', 'label.verification_code')

  // After the error, the form still has the new number.
  await phone.tap('label.send_code')
  await phone.see('label.confirm_current_phone')
  await writeCodeOf(coach.mobile)
  await phone.see('label.confirm_new_phone')
  await phone.restart()
  await openAccountManagement(phone)
  await tapTile(phone, 'label.change_phone_number')
  await phone.see('label.confirm_new_phone')
  await writeCodeOf(newMobile)
  await phone.find('button', 'label.ok').waitFor()
  await phone.back()
  await phone.see(newMobile)

  await tapTile(phone, 'label.delete_account')
  await phone.tap('label.send_code')
  await phone.see('label.delete_account_enter_code')
  await phone.write('000000', 'label.verification_code')
  await phone.see('errors.invalid_code')
  await writeCodeOf(newMobile)
  await phone.see('label.enter_phone_number')
  await phone.restart()
  await phone.see('label.enter_phone_number')
})
