import type { Result } from '@/core/errors/result'
import type { Country } from '../entities/security/geography/country'

/** The places that users choose from, as the security service offers them; nothing of it is kept. */
export abstract class GeographyRepository {
  abstract getCountries(): Promise<Result<Country[]>>
}
