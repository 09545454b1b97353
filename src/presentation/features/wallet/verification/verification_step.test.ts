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
  ['it is switched off', { identity: { ...identity, isEnabled: false } }, 'unavailable'],
  ['it is proven', { identity: verified }, 'verified'],
  ['nothing was asked', { identity }, 'start'],
  ['the fee is open', { identity, requests: asked({}) }, 'pay'],
  ['the fee is paid', { identity, requests: asked({}, ['r1']) }, 'wait'],
  ['it is being checked', { identity, requests: asked({ status: 'Checking' }) }, 'wait'],
  ['it got no answer', { identity, requests: asked({ status: 'Paid', retryVersion: '1' }) }, 'retry'],
  ['it did not match', { identity, requests: asked({ status: 'NotMatched' }) }, 'start'],
  ['the ID has changed since', { identity, requests: asked({ identityVersion: 1 }) }, 'start'],
])('for the national ID, when %s: %3$s', (_, known, step) => expect(stepOf(known, null).name).toBe(step))

it.each<[string, Partial<VerificationKnown>, string]>([
  ['the accounts could not be read', { identity: verified }, 'unknown'],
  ['the account is gone', { identity: verified, banks: [{ ...bank, isArchived: true }] }, 'bank_gone'],
  ['it is proven', { identity, banks: [{ ...bank, status: 'Verified' }] }, 'verified'],
  ['the national ID is not', { identity, banks: [bank] }, 'identity'],
  ['there is no birthday', { identity: { ...verified, hasBirthDate: false }, banks: [bank] }, 'birth_date'],
  ['only the ID was asked about', { identity: verified, banks: [bank], requests: asked({}) }, 'start'],
  [
    'the fee is open',
    {
      identity: verified,
      banks: [bank],
      requests: asked({ kind: 'BankAccount', bankAccountId: 'b1', bankVersion: 3 }),
    },
    'pay',
  ],
])('for a bank account, when %s: %3$s', (_, known, step) => expect(stepOf(known, 'b1').name).toBe(step))

it.each([
  [asked({}), false],
  [asked({}, ['r1']), true],
  [asked({ status: 'Paid' }), true],
  [asked({ status: 'Paid', retryVersion: '1' }), false],
  [asked({ status: 'Refunded' }), false],
])('%j is looked at again: %s', (requests, isSo) => expect(awaitsInquiry({ requests })).toBe(isSo))
