import { expect } from 'vitest'
import { athlete, coach } from '../../local_services/people/first_people'
import { security, TestClient } from '../../local_services/test_client'
import { journey } from './journey'

const email = 'someone@mail.example'

journey('a user mistypes, waits too long, is offline, and can sign in all the same', async ({ phone }) => {
  // The network may be lost while the application is storing its own files.
  phone.expectError('fetching the script')
  // The clock jumps ahead while the application may still be busy with its start.
  phone.expectError('not done after a minute')
  await phone.page.clock.install()
  await phone.open()
  await phone.write('0212345678', 'label.phone_number')
  await phone.tap('label.continue')
  await phone.see('errors.invalid_phone_number')

  await phone.write('۰۹۱۲ ۰۰۰ ۰۰۰۱', 'label.phone_number')
  await phone.goOffline()
  await phone.tap('label.continue')
  await phone.see('errors.network.no_internet')
  await phone.goOnline()
  await phone.tap('label.continue')

  await phone.see('label.enter_verification_code')
  await phone.back()
  const wrong = phone.services.lastCode(coach.mobile) === 111111 ? '222222' : '111111'
  await phone.write(wrong, 'label.verification_code')
  await phone.see('errors.invalid_code')
  await expect.poll(() => phone.find('textbox', 'label.verification_code').inputValue()).toBe('')

  await phone.page.clock.fastForward('02:01')
  await expect.poll(() => phone.find('textbox', 'label.verification_code').isDisabled()).toBe(true)
  await phone.tap('label.resend_code')
  await phone.see('info.send_code_successfully')
  // The phone may end the application while the user reads the message with the code.
  await phone.restart()
  await phone.see('label.enter_verification_code')
  await phone.write(String(phone.services.lastCode(coach.mobile)), 'label.verification_code')
  await phone.find('button', 'label.open_menu').waitFor()
})

journey('a user types the phone number while the application is still loading', async ({ phone }) => {
  phone.expectError('run_application-')
  phone.expectError('sign_in_pages-')
  const { page } = phone
  const waiting: ((arrives: boolean) => void)[] = []
  await page.route('**/assets/run_application-*.js', async (route) => {
    const arrives = await new Promise<boolean>((decide) => waiting.push(decide))
    await (arrives ? route.continue() : route.abort())
  })
  const field = phone.find('textbox', 'label.phone_number')
  await page.goto('/', { waitUntil: 'commit' })
  await field.waitFor()
  // The field has the focus already.
  await page.keyboard.type('+98')
  waiting.pop()?.(false)
  // Fails twice: when the page loads the file ahead, and when the application tries again.
  await page.route('**/assets/sign_in_pages-*.js', (route) => route.abort(), { times: 2 })
  await phone.tap('startup.retry')

  await expect.poll(() => field.inputValue()).toBe('+98')
  await page.keyboard.type(' 912')
  waiting.pop()?.(true)
  await phone.tap('startup.retry')

  await expect.poll(() => field.inputValue()).toBe('+98 912')
  await page.keyboard.type(' 000')
  const drawn = await field.elementHandle()
  waiting.pop()?.(true)
  await expect.poll(() => field.inputValue()).toBe('989 120 00')
  await page.keyboard.type('0001')
  expect(await drawn?.inputValue()).toBe('912 000 0001')
  await phone.tap('label.continue')
  await phone.see('label.enter_verification_code')
})

journey('a user who forgot the two-step password sets a new one', async ({ phone, services }) => {
  const elsewhere = new TestClient(services)
  await elsewhere.verify(athlete.mobile)
  await elsewhere.request('PUT', `${security}/User/UpdateTwoStepVerification`, {
    isTwoFactorAuthentication: true,
    newPassword: 'forgotten',
    email,
  })
  const proveNumber = async () => {
    await phone.tap('label.continue')
    await phone.see('label.enter_verification_code')
    await phone.write(String(phone.services.lastCode(athlete.mobile)), 'label.verification_code')
    await phone.see('label.enter_password')
  }
  const writePassword = (hint: string, password: string) =>
    phone.page.getByPlaceholder(phone.words(hint)).fill(password)

  await phone.open()
  await phone.write(athlete.mobile, 'label.phone_number')
  await proveNumber()
  await writePassword('label.enter_your_password', '   ')
  await phone.tap('label.verify')
  await phone.see('warnings.password_required')
  await writePassword('label.enter_your_password', 'a guess')
  await phone.tap('label.verify')
  await phone.see('errors.invalid_password')

  await phone.tap('label.forgot_password')
  await phone.tap('label.send_recovery_code')
  await phone.see('label.enter_verification_code')
  await phone.write(String(phone.services.lastCode(athlete.mobile)), 'label.verification_code')
  await phone.see('label.enter_email_recovery_code')
  // The phone ends the application, because it needs the memory while the user reads the e-mail.
  await phone.restart()
  await phone.see('label.enter_email_recovery_code')
  await phone.write(String(phone.services.lastCode(email)), 'label.verification_code')
  await writePassword('label.enter_new_password', 'new password ')
  await writePassword('label.confirm_new_password', 'new password ')
  await phone.tap('label.change_password')
  await phone.see('info.password_reset_successfully')

  await proveNumber()
  await writePassword('label.enter_your_password', 'new password ')
  await phone.tap('label.verify')
  await phone.find('button', 'label.open_menu').waitFor()
})
