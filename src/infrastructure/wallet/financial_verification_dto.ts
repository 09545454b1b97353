import { dateTime, integer, isTrue, object, orNull, text } from '@/core/json/json_reader'
import { rial } from '@/domain/payments/rial'
import type { FinancialBankAccount } from '@/domain/wallet/financial_bank_account'
import type { FinancialIdentityHistory, FinancialIdentityStatus } from '@/domain/wallet/financial_identity'
import type { FinancialVerificationRequest } from '@/domain/wallet/financial_verification_request'
import type { WithdrawalAuthorization } from '@/domain/wallet/wallet_withdrawal'

export const readIdentity = object<FinancialIdentityStatus>((field, json) => ({
  isEnabled: field('enabled', isTrue),
  isVerified: field('isVerified', isTrue),
  // Only an explicit `false` makes the application ask for the date of birth. A missing field does not.
  hasBirthDate: json.hasBirthDate !== false,
  identityFeeRial: field('identityFeeRial', rial),
  bankAccountFeeRial: field('bankAccountFeeRial', rial),
  maskedNationalId: field('maskedNationalId', text, null),
  maskedMobile: field('maskedMobile', text, null),
  verifiedAtUtc: field('verifiedAtUtc', orNull(dateTime), null),
  version: field('version', integer, 1),
}))

export const readIdentityHistory = object<FinancialIdentityHistory>((field) => ({
  id: field('id', text),
  maskedNationalId: field('maskedNationalId', text),
  reason: field('reason', text),
  archivedAtUtc: field('archivedAtUtc', dateTime),
}))

export const readBankAccount = object<FinancialBankAccount>((field) => {
  const status = field('status', text)
  return {
    id: field('id', text),
    maskedIban: field('maskedIban', text),
    label: field('label', text),
    status,
    version: field('version', integer),
    isArchived: field('isArchived', isTrue),
    isIbanLocked: field('isIbanLocked', isTrue) || status === 'Verified',
    archivedAtUtc: field('archivedAtUtc', dateTime, null),
  }
})

export const readVerificationRequest = object<FinancialVerificationRequest>((field) => ({
  id: field('id', text),
  kind: field('kind', text),
  status: field('status', text),
  feeRial: field('feeRial', rial),
  paymentIntent: field('paymentIntent', text, null),
  resultCode: field('resultCode', text, null),
  identityVersion: field('identityVersion', integer, 0),
  bankVersion: field('bankVersion', integer, 0),
  bankAccountId: field('bankAccountId', text, null),
  retryVersion: field('retryVersion', text, null),
}))

export const readAuthorization = object<WithdrawalAuthorization>((field) => ({
  authorization: field('authorization', text),
  bankAccountId: field('bankAccountId', text),
  bankVersion: field('bankVersion', integer),
}))
