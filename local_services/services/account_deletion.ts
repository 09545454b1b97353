/*
 * Deletes the signed-in user's account in two requests: the first sends a code to the account's
 * mobile number, and the second must bring back that code with its token.
 */
import { fields, text, whole } from '../frame/fields.ts'
import { readBody, type Service } from '../frame/service.ts'

export const accountDeletion: Service = {
  path: '/security/api/v1',
  start(http, { accounts, challenges, sessions, signedIn, now }) {
    http.post('/User/DeleteAccount/RequestOtp', signedIn, (c) => {
      const { mobile } = accounts.get(c.var.session.userId)
      return c.json({ otpToken: challenges.sendCode('deletion', mobile) })
    })

    http.delete('/User/DeleteAccount', signedIn, (c) => {
      const account = accounts.get(c.var.session.userId)
      const { otpToken, code } = readBody(c, fields({ otpToken: text, code: whole }))
      // The number is compared as well, so a code sent to an earlier number does not count after a
      // change.
      challenges.prove('deletion', otpToken, (sent) => sent.address === account.mobile && sent.code === code)
      account.deletedAt = now()
      sessions.endAll(account.id)
      return c.body(null, 204)
    })
  },
}
