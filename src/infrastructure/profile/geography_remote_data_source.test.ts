import { it } from 'vitest'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { GeographyRemoteDataSource } from './geography_remote_data_source'

const { http, check } = fakeService()
const geography = new GeographyRemoteDataSource(http)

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
  {
    call: () => geography.getProvinces('c 1'),
    request: 'GET /security/api/v1/Geography/Country/c%201/Province',
    anonymous: true,
    answer: [{ id: 7, countryId: 'c 1', name: 'Fars' }],
    result: [{ id: '7', name: 'Fars' }],
  },
  {
    call: () => geography.getCities('p1'),
    request: 'GET /security/api/v1/Geography/Province/p1/City',
    anonymous: true,
    answer: [],
    result: [],
  },
  { call: () => geography.getCities(''), error: 'A path segment must not be' },
])('$request', check)
