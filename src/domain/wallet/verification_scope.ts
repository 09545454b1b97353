import type { FinancialVerificationRequest } from './financial_verification_request'

/** The `PaymentAttempt` scope of a verification's fee. Tells which page to open when the user returns from paying. */
export const verificationScope = ({
  id,
  bankAccountId,
}: Pick<FinancialVerificationRequest, 'id' | 'bankAccountId'>): `verification:${string}` =>
  `verification:${bankAccountId ?? 'identity'}:${id}`

/** What was to be verified: `bankAccountId` is null for the national ID. Returns null for scopes of other payments. */
export function verifiedWith(scope: string | null): { bankAccountId: string | null } | null {
  const [, target] = /^verification:([^:]+):/.exec(scope ?? '') ?? []
  return target ? { bankAccountId: target === 'identity' ? null : target } : null
}
