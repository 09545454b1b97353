import type { WithdrawalUseCase } from '@/application/wallet/withdrawal_use_case'
import { mapResult } from '@/core/errors/result'
import type { WalletFinanceRepository } from '@/domain/wallet/wallet_finance_repository'
import type { WalletWithdrawal } from '@/domain/wallet/wallet_withdrawal'
import { FinancialCubit } from '../shared/financial_cubit'

interface Services {
  accountId: string
  withdrawalId: string
  useCase: Pick<WithdrawalUseCase, 'cancel'>
  /** Its requests are sent on behalf of the account. */
  finance: Pick<WalletFinanceRepository, 'getWithdrawal'>
}

/** Shows the progress of one withdrawal, and can cancel it. */
export class WithdrawalDetailsCubit extends FinancialCubit<{ readonly withdrawal: WalletWithdrawal }> {
  constructor(private readonly services: Services) {
    super()
  }

  protected readonly parts = {
    withdrawal: () => this.services.finance.getWithdrawal(this.services.withdrawalId),
  }

  readonly cancel = async (withdrawal: WalletWithdrawal): Promise<void> => {
    const { accountId, useCase } = this.services
    await this.act(async () => mapResult(await useCase.cancel(accountId, withdrawal), () => true))
  }
}
