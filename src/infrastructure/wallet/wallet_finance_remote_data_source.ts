import type { Page } from '@/core/json/page'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { EarningSale } from '@/domain/wallet/earning_sale'
import type { WalletActivity, WalletActivityFilter } from '@/domain/wallet/wallet_activity'
import type { WalletBalance } from '@/domain/wallet/wallet_balance'
import type {
  WalletWithdrawal,
  WithdrawalAuthorization,
  WithdrawalOrder,
  WithdrawalPolicy,
} from '@/domain/wallet/wallet_withdrawal'
import { done, type OpenChanges } from '@/infrastructure/http/open_changes'
import { walletService } from '@/infrastructure/http/service_addresses'
import { financePage } from './finance_page'
import {
  readActivity,
  readBalance,
  readPaidFee,
  readPolicy,
  readSale,
  readWithdrawal,
} from './wallet_finance_dto'

const pageSize = 20

/** The account's earnings, its list of transactions and its withdrawals at the wallet service. */
export class WalletFinanceRemoteDataSource {
  constructor(
    private readonly http: AppHttpClient,
    private readonly changes: OpenChanges,
  ) {}

  async getBalance(): Promise<WalletBalance> {
    return (await this.http.get(walletService`Earnings`)).read(readBalance)
  }

  async getSales(categoryId: string | null, page: number): Promise<Page<EarningSale, number>> {
    const query = { pageNumber: page, pageSize, categoryId }
    const response = await this.http.get(walletService`Earnings/sales`, { query })
    return response.read(financePage(readSale, page))
  }

  async getActivities(filter: WalletActivityFilter, page: number): Promise<Page<WalletActivity, number>> {
    const response = await this.http.get(walletService`WalletFinance/activities`, {
      query: { pageNumber: page, pageSize, ...toQuery(filter) },
    })
    return response.read(financePage(readActivity, page))
  }

  async isFeePaid(requestId: string): Promise<boolean> {
    const response = await this.http.get(walletService`WalletFinance/verification-fees/${requestId}`)
    return response.text !== '' && response.read(readPaidFee(requestId))
  }

  async getPolicy(): Promise<WithdrawalPolicy> {
    return (await this.http.get(walletService`WalletFinance/policy`)).read(readPolicy)
  }

  async getWithdrawal(id: string): Promise<WalletWithdrawal> {
    return (await this.http.get(walletService`WalletFinance/withdrawals/${id}`)).read(readWithdrawal)
  }

  async findWithdrawal(key: string): Promise<WalletWithdrawal | null> {
    const response = await this.http.get(walletService`WalletFinance/withdrawals/by-key`, { query: { key } })
    return response.text === '' ? null : response.read(readWithdrawal)
  }

  async createWithdrawal(
    { authorization }: WithdrawalAuthorization,
    order: WithdrawalOrder,
  ): Promise<WalletWithdrawal> {
    const response = await this.http.post(walletService`WalletFinance/withdrawals`, {
      ifUnanswered: 'sendAgain',
      body: { authorization, ...order },
    })
    return response.read(readWithdrawal)
  }

  async cancelWithdrawal({ id, version }: WalletWithdrawal): Promise<void> {
    await this.changes.makeOnce({
      name: `withdrawal/${id}/cancel`,
      wanted: {},
      isPersonal: false,
      send: async () => {
        await this.http.post(walletService`WalletFinance/withdrawals/${id}/cancel`, {
          ifUnanswered: 'leaveOpen',
          body: { version },
        })
      },
      find: async () => done((await this.getWithdrawal(id)).status === 'Cancelled'),
    })
  }
}

function toQuery({ search, firstDay, lastDay, minimumRial, maximumRial, ...chosen }: WalletActivityFilter) {
  return {
    ...chosen,
    search: search || null,
    from: firstDay?.toISOString(),
    to: lastDay && dayAfter(lastDay).toISOString(),
    minimum: minimumRial,
    maximum: maximumRial,
  }
}

/** Midnight of the next day, which need not be 24 hours away. */
const dayAfter = (day: Date) => new Date(day.getFullYear(), day.getMonth(), day.getDate() + 1)
