import { mapResult } from '@/core/errors/result'
import type { FinancialBankAccount } from '@/domain/wallet/financial_bank_account'
import type { FinancialIdentityStatus } from '@/domain/wallet/financial_identity'
import type {
  BankAccountEdit,
  FinancialVerificationRepository,
} from '@/domain/wallet/financial_verification_repository'
import { FinancialCubit } from '../shared/financial_cubit'

/** Adds a bank account, or changes one. */
export class BankEditorCubit extends FinancialCubit<{ readonly identity: FinancialIdentityStatus }> {
  constructor(
    /** Asked on behalf of the account. */
    private readonly verification: FinancialVerificationRepository,
    /** Null for a new one. */
    readonly account: FinancialBankAccount | null,
  ) {
    super()
  }

  protected readonly parts = { identity: () => this.verification.getIdentity() }

  /** Whether it is stored. */
  readonly save = async (edit: BankAccountEdit): Promise<boolean> => {
    const { account, verification } = this
    const saved = await this.act(async () =>
      mapResult(
        await (account ? verification.changeBank(account, edit) : verification.addBank(edit)),
        () => true,
      ),
    )
    return saved === true
  }
}
