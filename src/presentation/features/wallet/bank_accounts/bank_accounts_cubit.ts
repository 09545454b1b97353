import { mapResult } from '@/core/errors/result'
import type { FinancialBankAccount } from '@/domain/wallet/financial_bank_account'
import type { FinancialIdentityStatus } from '@/domain/wallet/financial_identity'
import type { FinancialVerificationRepository } from '@/domain/wallet/financial_verification_repository'
import { FinancialCubit } from '../shared/financial_cubit'

interface BankAccountsKnown {
  readonly identity: FinancialIdentityStatus
  readonly banks: readonly FinancialBankAccount[]
}

/** The user's bank accounts for withdrawals, whether they are verified or not. */
export class BankAccountsCubit extends FinancialCubit<BankAccountsKnown> {
  /** The requests of `verification` are sent on behalf of the user's account. */
  constructor(private readonly verification: FinancialVerificationRepository) {
    super()
  }

  protected readonly parts = {
    identity: () => this.verification.getIdentity(),
    banks: () => this.verification.getBanks(),
  }

  readonly archive = async (account: FinancialBankAccount): Promise<void> => {
    await this.act(async () => mapResult(await this.verification.archiveBank(account), () => true))
  }
}
