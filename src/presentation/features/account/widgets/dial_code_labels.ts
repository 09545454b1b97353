import type { Translate } from '@/core/texts/translate'
import type { Country } from '@/domain/profile/place'

/** The countries whose numbers can have an account, by their two letters. */
const offered = new Map([['IR', { dialCode: '+98', flag: '🇮🇷' }]])

/** What the choice of a country shows for each dial code; the one known country while there is no list. */
export function dialCodeLabels(
  translate: Translate,
  countries: readonly Country[] = [],
): Map<string, string> {
  const labels = new Map<string, string>()
  for (const { code, name } of countries) {
    const country = offered.get(code.trim().toUpperCase())
    if (country) labels.set(country.dialCode, `${country.flag} ${name}`)
  }
  return labels.size > 0 ? labels : new Map([['+98', `🇮🇷 ${translate.get('country.iran')}`]])
}
