import { anyText, list, object } from '@/core/json/json_reader'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { Country } from '@/domain/entities/security/geography/country'
import { securityService } from '@/infrastructure/configs/service_addresses'

const readCountries = list(
  object<Country>((field) => ({
    id: field('id', anyText, ''),
    name: field('name', anyText, ''),
    code: field('code', anyText, ''),
  })),
)

export class GeographyRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  async getCountries(): Promise<Country[]> {
    const response = await this.http.get(securityService`Geography/Country`, { requiresAuth: false })
    return response.read(readCountries)
  }
}
