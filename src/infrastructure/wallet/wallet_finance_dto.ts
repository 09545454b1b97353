import { FormatException } from '@/core/exceptions/format_exception'
import { dateTime, isTrue, type JsonReader, list, number, object, text } from '@/core/json/json_reader'
import { rial } from '@/domain/payments/rial'
import type { EarningSale } from '@/domain/wallet/earning_sale'
import type { WalletActivity } from '@/domain/wallet/wallet_activity'
import type { WalletBalance } from '@/domain/wallet/wallet_balance'
import type { WalletWithdrawal, WithdrawalPolicy } from '@/domain/wallet/wallet_withdrawal'

export const readBalance: JsonReader<WalletBalance> = object((field) => {
  const balance = {
    availableRial: field('availableRial', rial),
    pendingRial: field('pendingRial', rial),
    reservedRial: field('reservedRial', rial),
    debtRial: field('debtRial', rial, rial(0)),
  }
  if (Object.values(balance).some((amount) => amount < 0)) throw new FormatException('Invalid wallet balance')
  return balance
})

/** A sale without these amounts is invalid, although they are not used here. */
const unusedAmounts = ['pendingRial', 'availableRial', 'reservedRial', 'paidRial', 'reversedRial']

export const readSale = object<EarningSale>((field) => {
  field('assignmentId', text)
  for (const amount of unusedAmounts) field(amount, number)
  return {
    orderId: field('orderId', text),
    categoryId: field('categoryId', text),
    grossRial: field('grossRial', rial),
    commissionRial: field('commissionRial', rial),
    netRial: field('netRial', rial),
    createdAtUtc: field('createdAtUtc', dateTime),
  }
})

export const readActivity = object<WalletActivity>((field) => ({
  id: field('id', text),
  kind: field('kind', text),
  status: field('status', text),
  amountRial: field('amountRial', rial),
  isCredit: field('direction', text) === 'Credit',
  createdAtUtc: field('createdAtUtc', dateTime),
  reference: field('reference', text, null),
  relatedId: field('relatedId', text, null),
}))

export const readPolicy = object<WithdrawalPolicy>((field) => ({
  isEnabled: field('enabled', isTrue),
  minimumRial: field('minimumWithdrawalRial', rial),
  maximumRial: field('maximumWithdrawalRial', rial),
  activeWithdrawalId: field('activeWithdrawalId', text, null),
}))

const readAudit = object((field) => ({
  action: field('action', text),
  occurredAtUtc: field('occurredAtUtc', dateTime),
}))

export const readWithdrawal = object<WalletWithdrawal>((field) => ({
  id: field('id', text),
  status: field('status', text),
  version: field('version', text),
  maskedIban: field('maskedIban', text),
  bankAccountId: field('bankAccountId', text),
  amountRial: field('amountRial', rial),
  createdAtUtc: field('createdAtUtc', dateTime),
  bankReference: field('bankReference', text, null),
  audit: field('audit', list(readAudit), []),
}))

/** Returns true if the fee of this request was paid, even if it was refunded since. Throws for any other answer. */
export const readPaidFee = (requestId: string): JsonReader<boolean> =>
  object((field) => {
    const isPaid = ['Paid', 'Refunded'].includes(field('status', text))
    if (field('requestId', text) === requestId && isPaid) return true
    throw new FormatException('Invalid verification fee response')
  })
