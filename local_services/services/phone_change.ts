import { fields, optional, text, whole } from '../frame/fields.ts'
import { Refusal } from '../frame/refusal.ts'
import { readBody, type Service } from '../frame/service.ts'
import { isPassword } from '../people/accounts.ts'
import { readMobile } from '../people/mobile.ts'

const confirmationFields = fields({
  changeToken: text,
  otpToken: text,
  code: whole,
  currentPassword: optional(text),
})

/** Moves an account to another number. The user confirms first the current and then the new one, on the same path. */
export const phoneChange: Service = {
  path: '/security/api/v1',
  start(http, { accounts, challenges, signedIn }) {
    http.post('/User/ChangePhone/Request', signedIn, (c) => {
      const account = accounts.get(c.var.session.userId)
      const newMobile = readMobile(readBody(c, fields({ newMobile: text })).newMobile)
      if (newMobile === account.mobile) throw new Refusal('security.phone.same_as_current')
      if (accounts.withMobile(newMobile)) throw new Refusal('security.phone.already_exists')
      return c.json({
        changeToken: challenges.open('phone change', newMobile),
        otpToken: challenges.sendCode('current number', account.mobile),
        requiresCurrentPassword: account.password !== null,
      })
    })

    http.post('/User/ChangePhone/Confirm', signedIn, (c) => {
      const account = accounts.get(c.var.session.userId)
      const { changeToken, otpToken, code, currentPassword } = readBody(c, confirmationFields)
      const { address: newMobile } = challenges.find('phone change', changeToken)

      if (challenges.isAbout('new number', otpToken)) {
        challenges.prove('new number', otpToken, (sent) => sent.address === newMobile && sent.code === code)
        challenges.prove('phone change', changeToken, () => true)
        account.mobile = newMobile
        return c.json({})
      }
      if (account.password !== null && !isPassword(currentPassword, account.password)) {
        throw new Refusal('security.password.current_invalid')
      }
      challenges.prove(
        'current number',
        otpToken,
        (sent) => sent.address === account.mobile && sent.code === code,
      )
      return c.json({ message: challenges.sendCode('new number', newMobile) })
    })
  },
}
