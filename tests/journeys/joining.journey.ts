import { payAtGateway } from '../phone/pay'
import { proveNumber } from '../phone/sign_in'
import { journey } from './journey'

journey('a newcomer joins a sport with a discount and pays; the sport is home then', async ({ phone }) => {
  const { page } = phone
  await phone.open()
  await proveNumber(phone, { mobile: '+989121112233' })
  await phone.write('نگار صالحی', 'label.chat_display_name')
  for (const step of ['continue', 'skip', 'skip'] as const) await phone.tap(`profile_onboarding.${step}`)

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
  await phone.tap('financial.close')
  await phone.tap('label.open_menu')
  await phone.see('یوگا')
})
