import { describe, expect, it } from 'vitest'
import { DefaultGuard } from '@/core/errors/default_guard'
import type { VerificationResult } from '@/domain/account/verification_result'
import { AuthenticateUserUseCase } from './authenticate_user_use_case'

const accepted: VerificationResult = {
  userId: 'u1',
  mobile: '+989123456789',
  isTwoFactorAuthentication: false,
  twoFactorAuthToken: null,
  accessToken: 'access',
  refreshToken: 'refresh',
  sessionSelector: null,
}
const guard = new DefaultGuard({ capture() {} })

describe('AuthenticateUserUseCase', () => {
  it.each<[Partial<VerificationResult>, string[] | null]>([
    [{}, ['access', 'refresh']],
    [{ sessionSelector: 'selector' }, ['access', 'selector']],
    [{ sessionSelector: 'selector', refreshToken: '' }, ['access', 'selector']],
    [{ refreshToken: '' }, null],
    [{ accessToken: '' }, null],
  ])('signs in only with an access token and a renewal token: %j gives %j', async (answer, tokens) => {
    const kept: unknown[] = []
    const signIn = new AuthenticateUserUseCase({ login: async (...login) => void kept.push(login) }, guard)
    const result = await signIn.call({ ...accepted, ...answer })
    expect(result.ok).toBe(tokens !== null)
    expect(kept).toEqual(tokens ? [[{ userId: 'u1', mobileNumber: '+989123456789' }, ...tokens]] : [])
  })

  it('fails if the account cannot be stored', async () => {
    const signIn = new AuthenticateUserUseCase({ login: () => Promise.reject(new Error('full')) }, guard)
    expect(await signIn.call(accepted)).toMatchObject({ failure: { messageKey: 'errors.unknown_error' } })
  })
})
