import type { Result } from '@/core/errors/result'
import type { City, Country, Province } from './place'

/** Fetches the places that users can choose from. They are not stored on this device. */
export abstract class GeographyRepository {
  abstract getCountries(): Promise<Result<Country[]>>
  abstract getProvinces(countryId: string): Promise<Result<Province[]>>
  abstract getCities(provinceId: string): Promise<Result<City[]>>
}
