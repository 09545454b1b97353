import { expect, it } from 'vitest'
import { rial } from '@/domain/payments/rial'
import type { FinancialBankAccount } from '@/domain/wallet/financial_bank_account'
import type { FinancialIdentityStatus } from '@/domain/wallet/financial_identity'
import type { FinancialVerificationRequest } from '@/domain/wallet/financial_verification_request'
import { awaitsInquiry, stepOf, type VerificationKnown } from './verification_step'

const identity: FinancialIdentityStatus = {
  isEnabled: true,
  isVerified: false,
  hasBirthDate: true,
  identityFeeRial: rial(1),
  bankAccountFeeRial: rial(2),
  maskedNationalId: '00**79',
  maskedMobile: null,
  verifiedAtUtc: null,
  version: 2,
}
const verified = { ...identity, isVerified: true }
const bank: FinancialBankAccount = {
  id: 'b1',
  maskedIban: 'IR**1',
  label: '',
  status: 'Unverified',
  version: 3,
  isArchived: false,
  isIbanLocked: false,
  archivedAtUtc: null,
}
const request: FinancialVerificationRequest = {
  id: 'r1',
  kind: 'Identity',
  status: 'AwaitingPayment',
  feeRial: rial(1),
  paymentIntent: 'i1',
  resultCode: null,
  identityVersion: 2,
  bankVersion: 0,
  bankAccountId: null,
  retryVersion: null,
}
const asked = (changes: Partial<FinancialVerificationRequest>, paid: string[] = []) => ({
  all: [{ ...request, ...changes }],
  paid: new Set(paid),
})

it.each<[string, Partial<VerificationKnown>, string]>([
  ['nothing is known', {}, 'unknown'],
  ['there is no national ID', { identity: { ...identity, maskedNationalId: null } }, 'identity'],
  ['the verification is switched off', { identity: { ...identity, isEnabled: false } }, 'unavailable'],
  ['it is verified', { identity: verified }, 'verified'],
  ['there is no request', { identity }, 'start'],
  ['the fee is open', { identity, requests: asked({}) }, 'pay'],
  ['the fee is paid', { identity, requests: asked({}, ['r1']) }, 'wait'],
  ['the inquiry is running', { identity, requests: asked({ status: 'Checking' }) }, 'wait'],
  ['it got no answer', { identity, requests: asked({ status: 'Paid', retryVersion: '1' }) }, 'retry'],
  ['the ID did not match', { identity, requests: asked({ status: 'NotMatched' }) }, 'start'],
  ['the ID has changed since', { identity, requests: asked({ identityVersion: 1 }) }, 'start'],
])('for the national ID, when %s: $2', (_, known, step) => expect(stepOf(known, null).name).toBe(step))

it.each<[string, Partial<VerificationKnown>, string]>([
  ['the accounts could not be loaded', { identity: verified }, 'unknown'],
  ['the account is gone', { identity: verified, banks: [{ ...bank, isArchived: true }] }, 'bank_gone'],
  ['it is verified', { identity, banks: [{ ...bank, status: 'Verified' }] }, 'verified'],
  ['the national ID is not verified', { identity, banks: [bank] }, 'identity'],
  ['there is no birthday', { identity: { ...verified, hasBirthDate: false }, banks: [bank] }, 'birth_date'],
  ['the only request is about the ID', { identity: verified, banks: [bank], requests: asked({}) }, 'start'],
  [
    'the fee is open',
    {
      identity: verified,
      banks: [bank],
      requests: asked({ kind: 'BankAccount', bankAccountId: 'b1', bankVersion: 3 }),
    },
    'pay',
  ],
])('for a bank account, when %s: $2', (_, known, step) => expect(stepOf(known, 'b1').name).toBe(step))

it.each([
  [asked({}), false],
  [asked({}, ['r1']), true],
  [asked({ status: 'Paid' }), true],
  [asked({ status: 'Paid', retryVersion: '1' }), false],
  [asked({ status: 'Refunded' }), false],
])(
  'checks for news of a request with the status $all.0.status (paid fees: $paid.size, retry: $all.0.retryVersion): $1',
  (requests, isSo) => expect(awaitsInquiry({ requests })).toBe(isSo),
)
