/*
 * Checks the request for the list of countries and how its answer is read, through a fake service.
 */
import { it } from 'vitest'
import { type ClientCase, fakeService } from '@/infrastructure/http/fake_service'
import { GeographyRemoteDataSource } from './geography_remote_data_source'

const { http, check } = fakeService()
const geography = new GeographyRemoteDataSource(http)

// Numeric ids become text, and a missing name or code becomes an empty string.
it.each<ClientCase>([
  {
    call: () => geography.getCountries(),
    request: 'GET /security/api/v1/Geography/Country',
    anonymous: true,
    answer: [{ id: 1, name: 'Iran', code: 'IR' }, { id: '2' }],
    result: [
      { id: '1', name: 'Iran', code: 'IR' },
      { id: '2', name: '', code: '' },
    ],
  },
])('$request', check)
