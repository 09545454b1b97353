import { expect, it } from 'vitest'
import type { UserProfileInfo } from '@/domain/profile/user_profile_info'
import { formOf, rebaseForm } from './profile_info_form'

const before: UserProfileInfo = {
  id: 'sara',
  revision: 1,
  fullName: 'Sara',
  nationalId: null,
  isNationalIdVerified: false,
  birthDate: null,
  gender: 'unknown',
  cityId: null,
  cityName: null,
  provinceName: null,
  countryName: null,
  countryCode: null,
  heightCm: 170,
  weightKg: 60,
  bloodType: null,
  visibility: new Set(),
}

it('updates the form to details that were changed elsewhere, but keeps the fields that the user has edited', () => {
  const typed = { ...formOf(before), heightCm: '171', weightKg: '' }
  const now = { ...before, fullName: 'Sara K.', heightCm: 169, bloodType: 'A+' } as const
  expect(rebaseForm(typed, before, now)).toEqual({ ...formOf(now), heightCm: '171', weightKg: '' })
})
