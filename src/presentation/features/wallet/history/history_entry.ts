import { isTextKey, type TextKey } from '@/core/texts/text_table'
import type { FinancialBankAccount } from '@/domain/wallet/financial_bank_account'
import type { FinancialIdentityHistory, FinancialIdentityStatus } from '@/domain/wallet/financial_identity'

/** A bank account or national ID that is, or was, the user's own. */
export interface HistoryEntry {
  readonly id: string
  /** The name that the user has given the bank account, or the text that says what has happened to the national ID. */
  readonly title: { readonly label: string } | TextKey
  readonly maskedNumber: string | null
  readonly date: Date | null
}

export const archivedBank = ({
  id,
  label,
  maskedIban,
  archivedAtUtc,
}: FinancialBankAccount): HistoryEntry => ({
  id,
  title: { label },
  maskedNumber: maskedIban,
  date: archivedAtUtc,
})

export function formerIdentity(former: FinancialIdentityHistory): HistoryEntry {
  const { id, reason, maskedNationalId, archivedAtUtc } = former
  const key = `financial.history.${reason}`
  return {
    id,
    title: isTextKey(key) ? key : 'financial.history.Changed',
    maskedNumber: maskedNationalId,
    date: archivedAtUtc,
  }
}

/** Returns the present national ID, to be shown before the former ones; nothing if it is not verified. */
export const presentIdentity = (identity: FinancialIdentityStatus): HistoryEntry[] =>
  identity.isVerified
    ? [
        {
          id: 'present',
          title: 'financial.status.Verified',
          maskedNumber: identity.maskedNationalId,
          date: identity.verifiedAtUtc,
        },
      ]
    : []
