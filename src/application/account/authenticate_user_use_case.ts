import type { Guard } from '@/core/errors/guard'
import { FormatException } from '@/core/exceptions/format_exception'
import { UseCase } from '@/core/use_cases/use_case'
import { UserAccount } from '@/domain/account/user_account'
import type { VerificationResult } from '@/domain/account/verification_result'
import type { AuthStateManager } from './auth_state_manager'

/** Keeps the tokens of an accepted sign-in and makes its account the current one. */
export class AuthenticateUserUseCase extends UseCase<void, VerificationResult> {
  constructor(
    private readonly accounts: Pick<AuthStateManager, 'login'>,
    private readonly guard: Guard,
  ) {
    super()
  }

  call({ userId, mobile, accessToken, refreshToken, sessionSelector }: VerificationResult) {
    return this.guard.runAsync(
      async () => {
        const renewal = sessionSelector || refreshToken
        if (!accessToken || !renewal) throw new FormatException('The sign-in came without its tokens')
        await this.accounts.login(new UserAccount(userId, mobile), accessToken, renewal)
      },
      { context: 'AuthenticateUserUseCase' },
    )
  }
}
