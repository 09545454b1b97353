import type { VerificationUseCase } from '@/application/wallet/verification_use_case'
import { mapResult, type Result, success } from '@/core/errors/result'
import type { FinancialVerificationRepository } from '@/domain/wallet/financial_verification_repository'
import {
  awaitsPayment,
  type FinancialVerificationRequest,
  isInProgress,
} from '@/domain/wallet/financial_verification_request'
import type { WalletBalanceRepository } from '@/domain/wallet/wallet_balance_repository'
import type { WalletFinanceRepository } from '@/domain/wallet/wallet_finance_repository'
import { infoNotice } from '@/presentation/shared/notices/notice'
import { FinancialCubit } from '../shared/financial_cubit'
import { bankOf, type VerificationKnown, type VerificationRequests } from './verification_step'

interface Services {
  accountId: string
  /** The bank account to verify; null for the national ID. */
  bankAccountId: string | null
  useCase: VerificationUseCase
  /** The requests of these three repositories are sent on behalf of the account. */
  verification: FinancialVerificationRepository
  finance: Pick<WalletFinanceRepository, 'isFeePaid'>
  balances: Pick<WalletBalanceRepository, 'invalidate'>
}

const nothingAsked: VerificationRequests = { all: [], paid: new Set() }

/** Verifies that a national ID or a bank account belongs to the user. */
export class FinancialVerificationCubit extends FinancialCubit<VerificationKnown> {
  constructor(private readonly services: Services) {
    super()
  }

  protected readonly parts = {
    identity: () => this.services.verification.getIdentity(),
    banks: () =>
      this.services.bankAccountId === null
        ? Promise.resolve(success([]))
        : this.services.verification.getBanks(),
    requests: () => this.readRequests(),
  }

  /** Requests an inquiry. The next step is to pay its fee. */
  readonly start = async (): Promise<void> => {
    const { identity } = this.state.known
    const { accountId, bankAccountId, useCase } = this.services
    const bank = bankOf(this.state.known, bankAccountId)
    if (!identity || (bankAccountId !== null && !bank)) return
    await this.act(async () => {
      const request = await useCase.prepare(accountId, { identity, bank })
      // Shows the new request even if the list of requests cannot be loaded now.
      if (request.ok) this.know({ requests: this.with(request.value) })
      return request
    })
  }

  readonly pay = async (request: FinancialVerificationRequest, hasStayed: () => boolean): Promise<void> => {
    const { accountId, useCase } = this.services
    const isWanted = () => !this.isClosed && hasStayed()
    await this.act(async () => {
      const payment = await useCase.pay(accountId, request, isWanted)
      if (!isWanted()) return success(true)
      // Usually, the payment page now replaces the application. The user has to be told of any other result.
      if (payment.ok && payment.value && payment.value.status !== 'awaitingGateway')
        this.announce(infoNotice(`commerce.payment.${payment.value.status}`))
      return mapResult(payment, () => true)
    })
  }

  readonly retry = async (request: FinancialVerificationRequest): Promise<void> => {
    await this.act(async () => mapResult(await this.services.verification.retryRequest(request), () => true))
  }

  private with(request: FinancialVerificationRequest): VerificationRequests {
    const { all, paid } = this.state.known.requests ?? nothingAsked
    return { all: [request, ...all.filter(({ id }) => id !== request.id)], paid }
  }

  private async readRequests(): Promise<Result<VerificationRequests>> {
    const { verification, finance, balances } = this.services
    const requests = await verification.getRequests()
    if (!requests.ok) return requests
    const { all: before, paid: known } = this.state.known.requests ?? nothingAsked
    const paid = new Set<string>()
    for (const request of requests.value.filter(isInProgress)) {
      if (known.has(request.id)) paid.add(request.id)
      if (!awaitsPayment(request) || paid.has(request.id)) continue
      const isPaid = await finance.isFeePaid(request.id)
      if (!isPaid.ok) return isPaid
      if (isPaid.value) paid.add(request.id)
    }
    const isRefunded = ({ status }: FinancialVerificationRequest) => status === 'Refunded'
    const knownRefunds = new Set(before.filter(isRefunded).map(({ id }) => id))
    if (requests.value.some((request) => isRefunded(request) && !knownRefunds.has(request.id)))
      await balances.invalidate()
    return success({ all: requests.value, paid })
  }
}
