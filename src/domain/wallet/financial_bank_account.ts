import { normalizeNumericInput } from '@/core/formats/numeric_input'

/** Where withdrawals can go. Nobody here ever learns its whole IBAN. */
export interface FinancialBankAccount {
  readonly id: string
  readonly maskedIban: string
  /** The user's own name for it. */
  readonly label: string
  readonly status: string
  /** Goes back with each change: the service refuses one that is based on an older state. */
  readonly version: number
  readonly isArchived: boolean
  /** Its IBAN stays as it is. */
  readonly isIbanLocked: boolean
  readonly archivedAtUtc: Date | null
}

export const isVerifiedBank = ({ status }: FinancialBankAccount): boolean => status === 'Verified'

/** An IBAN as services write it, whatever digits, blanks and small letters somebody has typed. */
export const normalizeIban = (text: string): string =>
  normalizeNumericInput(text).replace(/\s/g, '').toUpperCase()

/** Whether a typed text is an Iranian IBAN: its check digits follow from the others. */
export function isIban(text: string): boolean {
  const iban = normalizeIban(text)
  if (!/^IR\d{24}$/.test(iban)) return false
  // I and R count as 18 and 27; the number is too long to be divided at once.
  const digits = `${iban.slice(4)}1827${iban.slice(2, 4)}`
  return [...digits].reduce((rest, digit) => (rest * 10 + Number(digit)) % 97, 0) === 1
}
