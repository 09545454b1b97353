import { parseGroupedWholeAmount } from '@/core/formats/numeric_input'
import { integer, type JsonReader } from '@/core/json/json_reader'

/**
 * An amount of money in whole rials, as the wallet service counts it and as it is stored. People see and type toman (1
 * toman is 10 rials). Only `tomanOf` and `rialFromToman` convert between the two.
 */
export type Rial = number & { readonly unit: 'rial' }

const mostToman = 999_999_999_999_999

/** Reads an amount in rials from JSON. Fractions of a rial are dropped. */
export const rial: JsonReader<Rial> = (value, name) => asRial(integer(value, name))

/** Converts a typed amount of toman. Returns null unless it is a whole amount from 1 to 999,999,999,999,999. */
export function rialFromToman(text: string): Rial | null {
  const toman = parseGroupedWholeAmount(text)
  // Ten times the largest amount exceeds the safe integers, but it is even, and even numbers are still exact there.
  return toman === null || toman < 1 || toman > mostToman ? null : asRial(toman * 10)
}

/** For display only. The result can have a decimal place: 15 rials are 1.5 toman. */
export const tomanOf = (amount: Rial): number => amount / 10

// The only place that casts a number to an amount.
const asRial = (amount: number) => amount as Rial
