import { expect, it } from 'vitest'
import { readUserProfileInfo } from '@/infrastructure/profile/user_profile_info_dto'
import { formOf, rebaseForm } from './profile_info_form'

it('keeps what was typed over details that were changed elsewhere, and takes the rest from them', () => {
  const before = { ...readUserProfileInfo({}), fullName: 'Sara', heightCm: 170, weightKg: 60 }
  const typed = { ...formOf(before), heightCm: '171', weightKg: '' }
  const now = { ...before, fullName: 'Sara K.', heightCm: 169, bloodType: 'A+' } as const
  expect(rebaseForm(typed, before, now)).toEqual({ ...formOf(now), heightCm: '171', weightKg: '' })
})
