import type { Guard } from '@/core/errors/guard'
import { GeographyRepository } from '@/domain/repositories/geography_repository'
import type { GeographyRemoteDataSource } from '@/infrastructure/data_sources/remote/geography_remote_data_source'

export class GeographyRepositoryImpl extends GeographyRepository {
  constructor(
    private readonly remote: GeographyRemoteDataSource,
    private readonly guard: Guard,
  ) {
    super()
  }

  getCountries() {
    return this.guard.runAsync(() => this.remote.getCountries(), {
      context: 'GeographyRepository.getCountries',
    })
  }
}
