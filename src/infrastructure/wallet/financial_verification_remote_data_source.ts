import { type JsonRecord, list } from '@/core/json/json_reader'
import type { Page } from '@/core/json/page'
import type { AppHttpClient } from '@/core/network/app_http_client'
import { type FinancialBankAccount, normalizeIban } from '@/domain/wallet/financial_bank_account'
import type { FinancialIdentityHistory, FinancialIdentityStatus } from '@/domain/wallet/financial_identity'
import type { BankAccountEdit } from '@/domain/wallet/financial_verification_repository'
import {
  type FinancialVerificationRequest,
  kindOf,
  type VerificationTarget,
} from '@/domain/wallet/financial_verification_request'
import type { WithdrawalAuthorization, WithdrawalOrder } from '@/domain/wallet/wallet_withdrawal'
import { done, type OpenChanges } from '@/infrastructure/http/open_changes'
import { securityService } from '@/infrastructure/http/service_addresses'
import { financePage } from './finance_page'
import {
  readAuthorization,
  readBankAccount,
  readIdentity,
  readIdentityHistory,
  readVerificationRequest,
} from './financial_verification_dto'

/** The account's national ID and bank accounts at the service that verifies them. */
export class FinancialVerificationRemoteDataSource {
  constructor(
    private readonly http: AppHttpClient,
    private readonly changes: OpenChanges,
  ) {}

  async getIdentity(): Promise<FinancialIdentityStatus> {
    return (await this.http.get(securityService`FinancialVerification`)).read(readIdentity)
  }

  async getIdentityHistory(page: number): Promise<Page<FinancialIdentityHistory, number>> {
    const address = securityService`FinancialVerification/identity/history`
    const response = await this.http.get(address, { query: { pageNumber: page } })
    return response.read(financePage(readIdentityHistory, page))
  }

  async getBanks(): Promise<FinancialBankAccount[]> {
    const response = await this.http.get(securityService`FinancialVerification/bank-accounts`)
    return response.read(list(readBankAccount))
  }

  async getArchivedBanks(page: number): Promise<Page<FinancialBankAccount, number>> {
    const address = securityService`FinancialVerification/bank-accounts/archived`
    const response = await this.http.get(address, { query: { pageNumber: page } })
    return response.read(financePage(readBankAccount, page))
  }

  async addBank({ iban, label }: BankAccountEdit): Promise<void> {
    const body = { iban: normalizeIban(iban), label }
    await this.changes.makeOnce({
      name: 'bank-account',
      wanted: { label, ...digitsToCompare(body.iban) },
      isPersonal: true,
      send: async () => {
        await this.http.post(securityService`FinancialVerification/bank-accounts`, {
          ifUnanswered: 'leaveOpen',
          body,
        })
      },
      find: async (wanted) => done(await this.findBank((bank) => isAs(wanted, bank))),
    })
  }

  async changeBank({ id, version }: FinancialBankAccount, edit: BankAccountEdit): Promise<void> {
    const { label } = edit
    const iban = normalizeIban(edit.iban)
    const put = async (version: number) => {
      await this.http.put(securityService`FinancialVerification/bank-accounts/${id}`, {
        ifUnanswered: 'leaveOpen',
        body: { iban, label, version },
      })
      return version
    }
    await this.changes.makeOnce({
      name: `bank-account/${id}`,
      wanted: { label, version, ...digitsToCompare(iban) },
      isPersonal: true,
      send: () => put(version),
      find: async (wanted) => {
        const bank = await this.findBank((one) => one.id === id && one.version !== wanted.version)
        return bank && isAs(wanted, bank) ? { answer: bank.version } : null
      },
      correct: put,
    })
  }

  async archiveBank({ id, version }: FinancialBankAccount): Promise<void> {
    await this.changes.makeOnce({
      name: `bank-account/${id}/archive`,
      wanted: {},
      isPersonal: false,
      send: async () => {
        await this.http.delete(securityService`FinancialVerification/bank-accounts/${id}`, {
          ifUnanswered: 'leaveOpen',
          query: { version },
        })
      },
      find: async () => done(!(await this.findBank((bank) => bank.id === id))),
    })
  }

  private async findBank(isWanted: (bank: FinancialBankAccount) => boolean) {
    return (await this.getBanks()).find(isWanted)
  }

  async getRequests(): Promise<FinancialVerificationRequest[]> {
    const response = await this.http.get(securityService`FinancialVerification/requests`)
    return response.read(list(readVerificationRequest))
  }

  async findRequest(key: string): Promise<FinancialVerificationRequest | null> {
    const address = securityService`FinancialVerification/requests/by-key`
    const response = await this.http.get(address, { query: { key } })
    return response.text === '' ? null : response.read(readVerificationRequest)
  }

  async createRequest(
    target: VerificationTarget,
    idempotencyKey: string,
  ): Promise<FinancialVerificationRequest> {
    const { identity, bank } = target
    const response = await this.http.post(securityService`FinancialVerification/requests`, {
      ifUnanswered: 'sendAgain',
      body: {
        kind: kindOf(target),
        idempotencyKey,
        bankAccountId: bank?.id,
        identityVersion: identity.version,
        bankVersion: bank?.version,
      },
    })
    return response.read(readVerificationRequest)
  }

  async retryRequest({ id, retryVersion }: FinancialVerificationRequest): Promise<void> {
    await this.changes.makeOnce({
      name: `verification-retry/${id}`,
      wanted: { version: retryVersion },
      isPersonal: false,
      send: async () => {
        await this.http.post(securityService`FinancialVerification/requests/${id}/retry`, {
          ifUnanswered: 'leaveOpen',
          body: { version: retryVersion },
        })
      },
      // The retry has arrived if the version has changed, because each version allows only one retry.
      find: async (wanted) => {
        const request = (await this.getRequests()).find((one) => one.id === id)
        return done(request && request.retryVersion !== wanted.version)
      },
    })
  }

  async authorizeWithdrawal(
    { id, version }: Pick<FinancialBankAccount, 'id' | 'version'>,
    order: WithdrawalOrder,
  ): Promise<WithdrawalAuthorization> {
    const response = await this.http.post(securityService`FinancialVerification/withdrawal-authorization`, {
      ifUnanswered: 'sendAgain',
      body: { bankAccountId: id, bankVersion: version, ...order },
    })
    return response.read(readAuthorization)
  }
}

/**
 * What is stored of an IBAN to recognise it later: the last digits, because the service shows only these, and the check
 * digits, which differ after most typing errors.
 */
const digitsToCompare = (iban: string) => ({ checkDigits: iban.slice(2, 4), lastDigits: iban.slice(-4) })

const isAs = ({ label, lastDigits }: JsonRecord, bank: FinancialBankAccount): boolean =>
  bank.label === label && bank.maskedIban.endsWith(String(lastDigits))
