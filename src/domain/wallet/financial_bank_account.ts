import { normalizeNumericInput } from '@/core/formats/numeric_input'

/** A user's bank account, to withdraw earnings to once it is verified. Services never send its whole IBAN. */
export interface FinancialBankAccount {
  readonly id: string
  readonly maskedIban: string
  /** The user's own name for it. */
  readonly label: string
  readonly status: string
  /** Sent back with each change: the service refuses a change that is based on an older version. */
  readonly version: number
  readonly isArchived: boolean
  /** The IBAN can no longer be changed, for example because it is verified. */
  readonly isIbanLocked: boolean
  readonly archivedAtUtc: Date | null
}

export const isVerifiedBank = ({ status }: FinancialBankAccount): boolean => status === 'Verified'

/** Converts a typed IBAN to the form that services use: Latin digits, capital letters and no spaces. */
export const normalizeIban = (text: string): string =>
  normalizeNumericInput(text).replace(/\s/g, '').toUpperCase()

/** Whether a typed text is an Iranian IBAN with correct check digits. */
export function isIban(text: string): boolean {
  const iban = normalizeIban(text)
  if (!/^IR\d{24}$/.test(iban)) return false
  // In this checksum, I and R count as 18 and 27. The number is too long for a single division.
  const digits = `${iban.slice(4)}1827${iban.slice(2, 4)}`
  return [...digits].reduce((rest, digit) => (rest * 10 + Number(digit)) % 97, 0) === 1
}
