import { expect, it } from 'vitest'
import { rial } from '@/domain/payments/rial'
import { noFilter } from '@/domain/wallet/wallet_activity'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { FinancialVerificationRemoteDataSource } from './financial_verification_remote_data_source'
import { WalletFinanceRemoteDataSource } from './wallet_finance_remote_data_source'

const { http, changes, check } = fakeService()
const wallet = new WalletFinanceRemoteDataSource(http, changes)
const verification = new FinancialVerificationRemoteDataSource(http, changes)

const at = '2025-01-02T03:04:05.000Z'
const account = {
  id: 'b1',
  maskedIban: 'IR**1',
  label: 'One',
  status: 'Verified',
  version: 7,
  isArchived: false,
  isIbanLocked: true,
  archivedAtUtc: null,
}
const activity = {
  id: 'a1',
  kind: 'Sale',
  status: 'Completed',
  amountRial: 1500.9,
  direction: 'Credit',
  createdAtUtc: at,
}
const withdrawal = {
  id: 'w1',
  status: 'Requested',
  version: 'v1',
  maskedIban: 'IR**1',
  bankAccountId: 'b1',
  amountRial: 500,
  createdAtUtc: at,
}

it.each<ClientCase>([
  {
    call: () => wallet.getActivities(noFilter, 3),
    request: 'GET /wallet/api/v1/WalletFinance/activities?pageNumber=3&pageSize=20',
    answer: { items: [activity], hasNextPage: true },
    result: {
      items: [
        {
          id: 'a1',
          kind: 'Sale',
          status: 'Completed',
          amountRial: 1500,
          isCredit: true,
          createdAtUtc: new Date(at),
          reference: null,
          relatedId: null,
        },
      ],
      next: 4,
    },
  },
  {
    call: () => wallet.getActivities(noFilter, 1),
    request: 'GET /wallet/api/v1/WalletFinance/activities?pageNumber=1&pageSize=20',
    answer: { items: [activity, { ...activity, kind: 5 }] },
    error: "kind doesn't contain a text",
  },
  {
    call: () => wallet.isFeePaid('r1'),
    request: 'GET /wallet/api/v1/WalletFinance/verification-fees/r1',
    answer: null,
    result: false,
  },
  {
    call: () => wallet.isFeePaid('r1'),
    request: 'GET /wallet/api/v1/WalletFinance/verification-fees/r1',
    answer: { requestId: 'r1', status: 'Refunded' },
    result: true,
  },
  {
    call: () => wallet.isFeePaid('r1'),
    request: 'GET /wallet/api/v1/WalletFinance/verification-fees/r1',
    answer: { requestId: 'r2', status: 'Paid' },
    error: 'Invalid verification fee response',
  },
  {
    call: () => wallet.findWithdrawal('k1'),
    request: 'GET /wallet/api/v1/WalletFinance/withdrawals/by-key?key=k1',
    answer: '',
    result: null,
  },
  {
    call: () => wallet.findWithdrawal('k1'),
    request: 'GET /wallet/api/v1/WalletFinance/withdrawals/by-key?key=k1',
    answer: { ...withdrawal, audit: null },
    result: { ...withdrawal, createdAtUtc: new Date(at), bankReference: null, audit: [] },
  },
  {
    call: () => verification.getIdentity(),
    request: 'GET /security/api/v1/FinancialVerification',
    answer: { enabled: 'yes', identityFeeRial: 1, bankAccountFeeRial: 2, verifiedAtUtc: 'soon' },
    result: {
      isEnabled: false,
      isVerified: false,
      hasBirthDate: true,
      identityFeeRial: 1,
      bankAccountFeeRial: 2,
      maskedNationalId: null,
      maskedMobile: null,
      verifiedAtUtc: null,
      version: 1,
    },
  },
  {
    call: () => verification.getBanks(),
    request: 'GET /security/api/v1/FinancialVerification/bank-accounts',
    answer: [{ ...account, isIbanLocked: false }],
    result: [account],
  },
  {
    call: () => verification.addBank({ iban: 'ir۵۱ 01', label: 'One' }),
    request: 'POST /security/api/v1/FinancialVerification/bank-accounts',
    body: { iban: 'IR5101', label: 'One' },
  },
  {
    call: () => verification.archiveBank(account),
    request: 'DELETE /security/api/v1/FinancialVerification/bank-accounts/b1?version=7',
  },
  {
    call: () => verification.createRequest({ identity: { version: 2 }, bank: null }, 'k1'),
    request: 'POST /security/api/v1/FinancialVerification/requests',
    body: { kind: 'Identity', idempotencyKey: 'k1', identityVersion: 2 },
    answer: { id: 'r1', kind: 'Identity', status: 'AwaitingPayment' },
    error: "feeRial doesn't contain a number",
  },
])('$request', check)

it('sends a filter from the midnight of its first day to the midnight after its last day, and also a minimum of zero', async () => {
  const [firstDay, lastDay] = [new Date(2025, 2, 10), new Date(2025, 2, 10)]
  const query = new URLSearchParams({
    pageNumber: '1',
    pageSize: '20',
    kind: 'Refund',
    search: 'ab',
    from: firstDay.toISOString(),
    to: new Date(2025, 2, 11).toISOString(),
    minimum: '0',
  })
  const filter = { ...noFilter, kind: 'Refund', search: 'ab', firstDay, lastDay, minimumRial: rial(0) }
  await check({
    call: () => wallet.getActivities(filter, 1),
    request: `GET /wallet/api/v1/WalletFinance/activities?${query}`,
    answer: { items: [] },
    result: { items: [], next: null },
  })
  expect.hasAssertions()
})
