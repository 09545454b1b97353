import type { Result } from '@/core/errors/result'
import type { City, Country, Province } from './place'

/** The places that users choose from, as the security service offers them; nothing of it is kept. */
export abstract class GeographyRepository {
  abstract getCountries(): Promise<Result<Country[]>>
  abstract getProvinces(countryId: string): Promise<Result<Province[]>>
  abstract getCities(provinceId: string): Promise<Result<City[]>>
}
