import { parseGroupedWholeAmount } from '@/core/formats/numeric_input'
import { type Rial, rial, rialFromToman, tomanOf } from '@/domain/payments/rial'
import type { WalletActivityFilter } from '@/domain/wallet/wallet_activity'

/** A filter as it stands in its sheet: amounts as they are typed, in toman. */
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

/** Null when the form contradicts itself, or holds what is no amount. */
export function filterOf({ minimum, maximum, ...form }: ActivityFilterForm): WalletActivityFilter | null {
  const minimumRial = readAmount(minimum)
  const maximumRial = readAmount(maximum)
  if (minimumRial === undefined || maximumRial === undefined) return null
  if (minimumRial !== null && maximumRial !== null && minimumRial > maximumRial) return null
  if (form.firstDay && form.lastDay && form.firstDay > form.lastDay) return null
  return { ...form, search: form.search.trim(), minimumRial, maximumRial }
}

/** Null for an empty field, undefined for what is no amount. Unlike elsewhere, zero is one. */
function readAmount(text: string): Rial | null | undefined {
  if (text.trim() === '') return null
  return parseGroupedWholeAmount(text) === 0 ? rial(0) : (rialFromToman(text) ?? undefined)
}
