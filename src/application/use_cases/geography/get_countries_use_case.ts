/*
 * Hands on the countries from the geography repository; it builds on UseCase, so its call takes no
 * account id.
 */
import { UseCase } from '@/core/use_cases/use_case'
import type { Country } from '@/domain/entities/security/geography/place'
import type { GeographyRepository } from '@/domain/repositories/geography_repository'

export class GetCountriesUseCase extends UseCase<Country[]> {
  constructor(private readonly geography: GeographyRepository) {
    super()
  }

  call() {
    return this.geography.getCountries()
  }
}
