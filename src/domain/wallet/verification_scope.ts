import type { FinancialVerificationRequest } from './financial_verification_request'

/** Under which a verification's fee is paid. It tells what is verified to whoever comes back from paying. */
export const verificationScope = ({
  id,
  bankAccountId,
}: Pick<FinancialVerificationRequest, 'id' | 'bankAccountId'>): `verification:${string}` =>
  `verification:${bankAccountId ?? 'identity'}:${id}`

/** What was being verified; null for the scope of another payment. */
export function verifiedWith(scope: string | null): { bankAccountId: string | null } | null {
  const [, target] = /^verification:([^:]+):/.exec(scope ?? '') ?? []
  return target ? { bankAccountId: target === 'identity' ? null : target } : null
}
