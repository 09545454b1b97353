import { parseGroupedWholeAmount } from '@/core/formats/numeric_input'
import { type Rial, rial, rialFromToman, tomanOf } from '@/domain/payments/rial'
import type { WalletActivityFilter } from '@/domain/wallet/wallet_activity'

/** The values of the filter's form. The amounts are texts as the user types them, in toman. */
export interface ActivityFilterForm extends Omit<WalletActivityFilter, 'minimumRial' | 'maximumRial'> {
  readonly minimum: string
  readonly maximum: string
}

export function formOf(
  { minimumRial, maximumRial, ...filter }: WalletActivityFilter,
  format: (amount: number) => string,
): ActivityFilterForm {
  const typed = (amount: Rial | null) => (amount === null ? '' : format(Math.trunc(tomanOf(amount))))
  return { ...filter, minimum: typed(minimumRial), maximum: typed(maximumRial) }
}

/** Returns null if the form contradicts itself, or contains an invalid amount. */
export function filterOf({ minimum, maximum, ...form }: ActivityFilterForm): WalletActivityFilter | null {
  const minimumRial = readAmount(minimum)
  const maximumRial = readAmount(maximum)
  if (minimumRial === undefined || maximumRial === undefined) return null
  if (minimumRial !== null && maximumRial !== null && minimumRial > maximumRial) return null
  if (form.firstDay && form.lastDay && form.firstDay > form.lastDay) return null
  return { ...form, search: form.search.trim(), minimumRial, maximumRial }
}

/** Returns null for an empty field, and undefined for an invalid amount. Unlike elsewhere, zero is valid. */
function readAmount(text: string): Rial | null | undefined {
  if (text.trim() === '') return null
  return parseGroupedWholeAmount(text) === 0 ? rial(0) : (rialFromToman(text) ?? undefined)
}
