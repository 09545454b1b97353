import { it } from 'vitest'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { UserProfileInfoRemoteDataSource } from './user_profile_info_remote_data_source'

const { http, changes, check } = fakeService()
const details = new UserProfileInfoRemoteDataSource(http, changes)

const empty = {
  id: '',
  revision: 0,
  fullName: null,
  nationalId: null,
  isNationalIdVerified: false,
  birthDate: null,
  gender: 'unknown',
  cityId: null,
  cityName: null,
  provinceName: null,
  countryName: null,
  countryCode: null,
  heightCm: null,
  weightKg: null,
  bloodType: null,
  visibility: new Set(),
} as const
const sent = {
  id: 7,
  revision: 3,
  // This is the 17th, whatever the time zone of the device.
  birthDate: '1990-05-17T00:00:00Z',
  gender: '2',
  heightCm: '1.7 m',
  weightKg: '72.5',
  bloodType: ' ab- ',
  genderPublic: true,
  weightPublic: 'true',
}
const read = {
  ...empty,
  id: '7',
  revision: 3,
  birthDate: new Date(1990, 4, 17),
  gender: 'female',
  weightKg: 72.5,
  bloodType: 'AB-',
  visibility: new Set(['gender']),
} as const

it.each<ClientCase>([
  { call: () => details.getCurrent(), status: 204, result: empty },
  { call: () => details.getCurrent(), answer: sent, result: read },
  { call: () => details.getCurrent(), answer: { data: sent }, result: read },
  {
    call: () => details.getCurrent(),
    answer: { weightKg: 'heavy' },
    error: "weightKg doesn't contain a number",
  },
])('reads $answer', (expected) => check({ request: 'GET /security/api/v1/UserProfile', ...expected }))

it('saves the day of birth as the user chose it, and no blank texts', async () => {
  const chosen = new Date(1990, 4, 17, 23, 30)
  await check({
    call: () => details.save({ ...empty, birthDate: chosen, fullName: ' ', visibility: new Set(['height']) }),
    request: 'PUT /security/api/v1/UserProfile',
    body: {
      fullNamePublic: false,
      birthDatePublic: false,
      genderPublic: false,
      locationPublic: false,
      heightPublic: true,
      weightPublic: false,
      bloodTypePublic: false,
      revision: 0,
      nationalId: null,
      fullName: null,
      birthDate: '1990-05-17T00:00:00.000Z',
      gender: 0,
      cityId: null,
      heightCm: null,
      weightKg: null,
      bloodType: null,
    },
    answer: sent,
    result: read,
  })
})
