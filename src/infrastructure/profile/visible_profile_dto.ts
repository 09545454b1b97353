import { integer, isTrue, number, object, text } from '@/core/json/json_reader'
import type { VisibleProfile } from '@/domain/profile/visible_profile'

export const readVisibleProfile = object<VisibleProfile>((field) => ({
  fullName: field('fullName', text, null),
  age: field('age', integer, null),
  gender: field('gender', text, null),
  city: field('city', text, null),
  province: field('province', text, null),
  country: field('country', text, null),
  heightCm: field('heightCm', integer, null),
  weightKg: field('weightKg', number, null),
  bloodType: field('bloodType', text, null),
  canViewPrivate: field('canViewPrivate', isTrue),
}))
