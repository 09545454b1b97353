import { mapResult, type Result, success } from '@/core/errors/result'
import type { FinancialBankAccount } from '@/domain/wallet/financial_bank_account'
import type { FinancialIdentityStatus } from '@/domain/wallet/financial_identity'
import type {
  BankAccountEdit,
  FinancialVerificationRepository,
} from '@/domain/wallet/financial_verification_repository'
import { FinancialCubit } from '../shared/financial_cubit'

interface BankEditorKnown {
  readonly identity: FinancialIdentityStatus
  /**
   * The latest version: the service refuses changes that are based on an older one. Null for a new bank account, and
   * for one that is gone.
   */
  readonly account: FinancialBankAccount | null
}

/** Adds a bank account, or changes one. */
export class BankEditorCubit extends FinancialCubit<BankEditorKnown> {
  constructor(
    /** Its requests are sent on behalf of the user's account. */
    private readonly verification: FinancialVerificationRepository,
    /** The bank account as it was when the page was opened; null for a new one. */
    private readonly opened: FinancialBankAccount | null,
  ) {
    super()
  }

  protected readonly parts = {
    identity: () => this.verification.getIdentity(),
    account: () => this.readAccount(),
  }

  get account(): FinancialBankAccount | null {
    return this.state.known.account ?? this.opened
  }

  /** Returns whether the bank account was saved. */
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

  private async readAccount(): Promise<Result<FinancialBankAccount | null>> {
    const { opened, verification } = this
    if (opened === null) return success(null)
    return mapResult(
      await verification.getBanks(),
      (banks) => banks.find(({ id }) => id === opened.id) ?? null,
    )
  }
}
