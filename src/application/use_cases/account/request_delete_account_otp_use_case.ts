import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { AccountRepository } from '@/domain/repositories/account_repository'

/** Sends the code that a deletion needs. Answers the token that goes back with it. */
export class RequestDeleteAccountOtpUseCase extends AccountUseCase<string> {
  constructor(private readonly account: AccountRepository) {
    super()
  }

  protected execute() {
    return this.account.requestDeleteAccountOtp()
  }
}
