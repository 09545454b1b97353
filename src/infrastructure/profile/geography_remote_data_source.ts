import { anyText, list, object } from '@/core/json/json_reader'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { City, Country, Province } from '@/domain/profile/place'
import { securityService } from '@/infrastructure/http/service_addresses'

const readPlace = object((field) => ({ id: field('id', anyText, ''), name: field('name', anyText, '') }))

const readCountry = object<Country>((field, json) => ({
  ...readPlace(json),
  code: field('code', anyText, ''),
}))

export class GeographyRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  async getCountries(): Promise<Country[]> {
    return (await this.get(securityService`Geography/Country`)).read(list(readCountry))
  }

  async getProvinces(countryId: string): Promise<Province[]> {
    return (await this.get(securityService`Geography/Country/${countryId}/Province`)).read(list(readPlace))
  }

  async getCities(provinceId: string): Promise<City[]> {
    return (await this.get(securityService`Geography/Province/${provinceId}/City`)).read(list(readPlace))
  }

  private get(url: URL) {
    return this.http.get(url, { requiresAuth: false })
  }
}
