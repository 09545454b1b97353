/*
 * Changes the two-step password of the signed-in user directly on the account. `account.password`
 * is itself the switch: a hash means on, null means off, and signing in reads the same field.
 */
import { fields, optional, text, truth } from '../frame/fields.ts'
import { Refusal } from '../frame/refusal.ts'
import { readBody, type Service } from '../frame/service.ts'
import { hashPassword, isPassword } from '../people/accounts.ts'

const changeFields = fields({
  isTwoFactorAuthentication: truth,
  currentPassword: optional(text),
  newPassword: optional(text),
  email: optional(text),
})

/** Switches the two-step password on and off. If it is on, users have to enter it after the code when they sign in. */
export const twoStepVerification: Service = {
  path: '/security/api/v1',
  start(http, { accounts, signedIn }) {
    http.put('/User/UpdateTwoStepVerification', signedIn, (c) => {
      const account = accounts.get(c.var.session.userId)
      const change = readBody(c, changeFields)
      if (change.isTwoFactorAuthentication) {
        // An empty string is refused like a missing one. Both checks come before the first
        // assignment, so a refused request changes nothing.
        if (!change.newPassword) throw new Refusal('security.2fa.password_required')
        if (!change.email) throw new Refusal('security.2fa.email_required')
        account.password = hashPassword(change.newPassword)
        account.email = change.email
      } else {
        // Being off is reported first, so the comparison below has a stored hash to work with.
        if (account.password === null) throw new Refusal('security.2fa.not_enabled')
        if (!isPassword(change.currentPassword, account.password)) {
          throw new Refusal('security.password.current_invalid')
        }
        // The email address stays on the account.
        account.password = null
      }
      return c.body(null, 204)
    })
  },
}
