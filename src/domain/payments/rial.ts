import { parseGroupedWholeAmount } from '@/core/formats/numeric_input'
import { integer, type JsonReader } from '@/core/json/json_reader'

/**
 * An amount of money in whole rials: what services and stores count in. People see and type toman, of which one is
 * ten rials; only `tomanOf` and `rialFromToman` lead from one to the other.
 */
export type Rial = number & { readonly unit: 'rial' }

const mostToman = 999_999_999_999_999

/** Rials as a service or a store tells them; parts of a rial are dropped. */
export const rial: JsonReader<Rial> = (value, name) => asRial(integer(value, name))

/** What somebody has typed into a field for toman; null unless it is a whole amount from 1 to 999,999,999,999,999. */
export function rialFromToman(text: string): Rial | null {
  const toman = parseGroupedWholeAmount(text)
  // Ten times the largest amount lies beyond the safe integers, but is even and therefore exact.
  return toman === null || toman < 1 || toman > mostToman ? null : asRial(toman * 10)
}

/** For the eye only. An amount that is no multiple of ten has a decimal place: 15 rials are 1.5 toman. */
export const tomanOf = (amount: Rial): number => amount / 10

// The one place that makes a number an amount.
const asRial = (amount: number) => amount as Rial
