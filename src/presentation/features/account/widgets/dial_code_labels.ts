import type { Translate } from '@/core/texts/translate'
import type { Country } from '@/domain/profile/place'

/** The countries whose numbers can have an account, by their two letters. The service has Persian names only. */
const offered = new Map([['IR', { dialCode: '+98', flag: '🇮🇷', name: 'country.iran' }]] as const)

/** What the choice of a country shows for each dial code; the one known country while there is no list. */
export function dialCodeLabels(
  translate: Translate,
  countries: readonly Pick<Country, 'code'>[] = [{ code: 'IR' }],
): Map<string, string> {
  const labels = new Map<string, string>()
  for (const { code } of countries) {
    const country = offered.get(code.trim().toUpperCase() as 'IR')
    if (country) labels.set(country.dialCode, `${country.flag} ${translate.get(country.name)}`)
  }
  return labels.size > 0 ? labels : dialCodeLabels(translate)
}
