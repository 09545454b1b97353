import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { AccountRepository } from '@/domain/repositories/account_repository'

export interface DeleteAccountParams {
  code: string
  otpToken: string
}

/** Deletes the account for good at the service. On this device it stays signed in until it is signed out. */
export class DeleteAccountUseCase extends AccountUseCase<void, DeleteAccountParams> {
  constructor(private readonly account: AccountRepository) {
    super()
  }

  protected execute({ code, otpToken }: DeleteAccountParams) {
    return this.account.deleteAccount(code, otpToken)
  }
}
