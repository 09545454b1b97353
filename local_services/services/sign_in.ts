/*
 * Signs users in by a code sent to their mobile number and creates the account if the number has
 * none. An account without a password gets its tokens at once. With a password, the code only
 * opens a second challenge, and the tokens follow when that challenge is proved with the password.
 * The second challenge carries the number and the device from the first request to the next.
 */
import { fields, optional, text, textOf, truth, uuid, whole } from '../frame/fields.ts'
import { Refusal } from '../frame/refusal.ts'
import { readBody, type Service } from '../frame/service.ts'
import { type Account, isPassword } from '../people/accounts.ts'
import { readMobile } from '../people/mobile.ts'
import type { Tokens } from '../people/sessions.ts'

const upTo160 = textOf(0, 160)

const signInFields = fields({
  mobile: text,
  code: whole,
  otpToken: text,
  policiesAccepted: truth,
  client: optional(
    fields({
      installationId: uuid,
      clientApp: text,
      platform: text,
      deviceName: upTo160,
      osVersion: upTo160,
    }),
  ),
})

/** Signing up and signing in, which are the same requests, and the exchange of refresh tokens. */
export const signIn: Service = {
  path: '/security/api/v1',
  start(http, { accounts, challenges, sessions }) {
    http.get('/Verification/:mobile', (c) =>
      c.text(challenges.sendCode('sign-in', readMobile(c.req.param('mobile')))),
    )

    http.post('/User/Authentication', (c) => {
      const { mobile, code, otpToken, policiesAccepted, client } = readBody(c, signInFields)
      // Checked before the challenge is touched and before an account could be created.
      if (!policiesAccepted) throw new Refusal('security.registration.acceptance_required')
      // The number must be the one the code was sent to, because the account below is looked up,
      // or created, by the number in this request.
      challenges.prove('sign-in', otpToken, (sent) => sent.address === mobile && sent.code === code)
      const account = accounts.withMobile(mobile) ?? accounts.create(mobile)
      const device = client ?? null
      // A null password means that the two-step password is off.
      if (account.password === null) return c.json(answer(account, sessions.signIn(account.id, device)))
      const twoFactorAuthToken = challenges.open('two-step password', mobile, { device })
      // The two fields have to follow the spread, since `answer` sets them to false and null.
      return c.json({ ...answer(account), isTwoFactorAuthentication: true, twoFactorAuthToken })
    })

    http.post('/User/TwoFactorAuthentication', (c) => {
      const given = readBody(c, fields({ twoFactorAuthToken: text, password: text }))
      // The address comes from the challenge and not from the request, so the password is compared
      // with that of the account whose code was proved.
      const { address, device } = challenges.prove('two-step password', given.twoFactorAuthToken, (asked) =>
        isPassword(given.password, accounts.withMobile(asked.address)?.password),
      )
      const account = accounts.withMobile(address)
      if (!account) throw new Refusal('security.user.not_found')
      return c.json(answer(account, sessions.signIn(account.id, device)))
    })

    http.post('/User/RefreshToken', (c) => {
      const { refreshToken } = readBody(c, fields({ refreshToken: text }))
      return c.json(sessions.refresh(refreshToken))
    })
  },
}

/**
 * Without tokens, as in the first half of a two-step sign-in, `token` and `refreshToken` are empty
 * and `sessionSelector` is null.
 */
function answer({ id, mobile, email }: Account, tokens?: Tokens) {
  return {
    id,
    mobile,
    userName: '',
    loginType: 1,
    email,
    status: 1,
    isTwoFactorAuthentication: false,
    twoFactorAuthToken: null,
    token: tokens?.accessToken ?? '',
    // Only `sessionSelector` gives new tokens. A client that stores `refreshToken` instead is signed out at the next
    // refresh.
    refreshToken: tokens ? `superseded-${tokens.refreshToken.slice(-8)}` : '',
    sessionSelector: tokens?.refreshToken ?? null,
  }
}
