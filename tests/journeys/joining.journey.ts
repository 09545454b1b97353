import { payAtGateway } from '../phone/pay'
import { signUp } from '../phone/sign_in'
import { journey } from './journey'

journey(
  'a new user joins a sport with a discount, pays, and finds the sport in the menu',
  async ({ phone }) => {
    const { page } = phone
    await phone.open()
    await signUp(phone)
    await phone.tap('label.join_workspace')
    await page.getByRole('checkbox', { name: 'یوگا' }).click()
    await phone.tap('label.continue')
    await phone.write('nothing', 'label.discount_code')
    await phone.see('discount.invalid_code')
    await phone.write('salam', 'label.discount_code')
    await phone.see('۷۶٬۰۰۰ تومان')
    await phone.tap('label.continue')
    await phone.tap('label.create_workspace_request')

    await payAtGateway(phone, 'Pay')
    await phone.see('commerce.payment.paid')
    await phone.tap('label.close')
    await phone.tap('label.open_menu')
    await phone.see('یوگا')
  },
)
