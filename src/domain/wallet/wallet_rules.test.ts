/*
 * Runs the wallet's pure functions on tables of inputs and expected results. The request tests
 * share one bank account request and vary a single detail of it or of its target. The filter tests
 * start from `noFilter`, so that only the field under test differs.
 */
import { expect, it } from 'vitest'
import { rial } from '@/domain/payments/rial'
import { isIban } from './financial_bank_account'
import { type FinancialVerificationRequest, isAbout, isInProgress } from './financial_verification_request'
import { isFiltered, noFilter, withKind } from './wallet_activity'

// The second text mixes spaces, lower case, Persian and Arabic digits. The third differs from the
// first only in its last digit, so its checksum fails.
it.each([
  ['IR510170000000100032345678', true],
  [' ir۵۱ ۰۱۷۰ 0000 0010 0032 3456 ٧٨ ', true],
  ['IR510170000000100032345679', false],
  ['IR51017000000010003234567', false],
  ['DE510170000000100032345678', false],
  ['', false],
])('"%s" is an IBAN: %s', (text, isRight) => expect(isIban(text)).toBe(isRight))

const request: FinancialVerificationRequest = {
  id: 'r1',
  kind: 'BankAccount',
  status: 'AwaitingPayment',
  feeRial: rial(1),
  paymentIntent: 'i1',
  resultCode: null,
  identityVersion: 2,
  bankVersion: 3,
  bankAccountId: 'b1',
  retryVersion: null,
}

it.each([
  [{ identity: { version: 2 }, bank: { id: 'b1', version: 3 } }, true],
  [{ identity: { version: 3 }, bank: { id: 'b1', version: 3 } }, false],
  [{ identity: { version: 2 }, bank: { id: 'b1', version: 4 } }, false],
  [{ identity: { version: 2 }, bank: { id: 'b2', version: 3 } }, false],
  [{ identity: { version: 2 }, bank: null }, false],
])('a request is about the target %j: %s', (target, isSo) => expect(isAbout(request, target)).toBe(isSo))

// With a null intent the fee cannot be paid, and 'AwaitingPayment' alone does not count as
// progress.
it.each([
  [{}, true],
  [{ paymentIntent: null }, false],
  [{ status: 'Paid' }, true],
  [{ status: 'RefundPending' }, true],
  [{ status: 'NotMatched' }, false],
])('says whether a request with %j is still in progress: %s', (changes, isSo) => {
  expect(isInProgress({ ...request, ...changes })).toBe(isSo)
})

// 'Withdrawal' has no case of its own in `statusesOf`, so the usual statuses apply. They lack
// 'Refunded', which is therefore removed.
it.each([
  ['Sale', 'Failed', null],
  ['Sale', 'Refunded', 'Refunded'],
  ['Refund', 'Pending', 'Pending'],
  ['Withdrawal', 'Refunded', null],
  [null, 'Refunded', 'Refunded'],
])('when a filter changes to the kind %s, its status %s becomes %s', (kind, status, kept) => {
  expect(withKind({ ...noFilter, status }, kind)).toEqual({ ...noFilter, kind, status: kept })
})

it('counts an amount of zero as a filter', () => {
  expect([isFiltered(noFilter), isFiltered({ ...noFilter, minimumRial: rial(0) })]).toEqual([false, true])
})
