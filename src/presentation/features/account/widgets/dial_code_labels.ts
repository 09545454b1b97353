import type { Translate } from '@/core/texts/translate'
import type { Country } from '@/domain/profile/place'

/** The supported countries by two-letter code, with their names, because the service has only Persian ones. */
const offered = new Map([['IR', { dialCode: '+98', flag: '🇮🇷', name: 'country.iran' }]] as const)

/**
 * Returns the labels of the supported countries by dial code. If `countries` contains none of them, returns the label
 * of Iran.
 */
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
