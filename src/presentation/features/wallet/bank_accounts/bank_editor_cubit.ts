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
  /** As it stands now: a change that is based on an older state is refused. */
  readonly account: FinancialBankAccount | null
}

/** Adds a bank account, or changes one. */
export class BankEditorCubit extends FinancialCubit<BankEditorKnown> {
  constructor(
    /** Asked on behalf of the account. */
    private readonly verification: FinancialVerificationRepository,
    /** Null for a new one. */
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

  private async readAccount(): Promise<Result<FinancialBankAccount | null>> {
    const { opened, verification } = this
    if (opened === null) return success(null)
    return mapResult(
      await verification.getBanks(),
      (banks) => banks.find(({ id }) => id === opened.id) ?? null,
    )
  }
}
