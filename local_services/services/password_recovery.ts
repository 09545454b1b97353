import { fields, text, whole } from '../frame/fields.ts'
import { Refusal } from '../frame/refusal.ts'
import { readBody, type Service } from '../frame/service.ts'
import { hashPassword } from '../people/accounts.ts'
import { readMobile } from '../people/mobile.ts'

/** Sets a new two-step password for users who verify their phone number and their e-mail address. */
export const passwordRecovery: Service = {
  path: '/security/api/v1',
  start(http, { accounts, challenges }) {
    const recoverable = (mobile: string) => {
      const account = accounts.withMobile(mobile)
      if (!account) throw new Refusal('security.authentication.user_not_found')
      if (account.password === null) throw new Refusal('security.2fa.not_enabled')
      if (account.email === null) throw new Refusal('security.email.not_registered')
      return { account, email: account.email }
    }

    http.post('/User/InitiatePasswordRecovery', (c) => {
      const mobile = readMobile(readBody(c, text))
      recoverable(mobile)
      return c.json(challenges.sendCode('recovery', mobile))
    })

    http.post('/User/ValidateSmsCodeForRecovery', (c) => {
      const { mobile, otpToken, code } = readBody(c, fields({ mobile: text, otpToken: text, code: whole }))
      challenges.prove('recovery', otpToken, (sent) => sent.address === mobile && sent.code === code)
      const { email } = recoverable(mobile)
      const emailToken = challenges.sendCode('recovery e-mail', email)
      return c.json({ emailToken, maskedEmail: email.replace(/(?<=^.).*(?=@)/, '***') })
    })

    http.post('/User/ResetPassword', (c) => {
      const { mobile, emailToken, code, newPassword } = readBody(
        c,
        fields({ mobile: text, emailToken: text, code: whole, newPassword: text }),
      )
      const { account, email } = recoverable(mobile)
      challenges.prove('recovery e-mail', emailToken, (sent) => sent.address === email && sent.code === code)
      account.password = hashPassword(newPassword)
      return c.body(null, 204)
    })
  },
}
