import { calendarDay } from '@/core/json/calendar_day'
import {
  anyInteger,
  anyNumber,
  anyText,
  integer,
  isTrue,
  type JsonReader,
  object,
  orNull,
} from '@/core/json/json_reader'
import { bloodTypes } from '@/domain/profile/blood_type'
import { profileGenders } from '@/domain/profile/profile_gender'
import { profileInfoFields } from '@/domain/profile/profile_visibility'
import type { UserProfileInfo } from '@/domain/profile/user_profile_info'

/** Reads personal details. An empty object is read as the details of a user who has never saved any. */
export const readUserProfileInfo = object<UserProfileInfo>((field, json) => ({
  id: field('id', anyText, ''),
  revision: field('revision', integer, 0),
  fullName: field('fullName', anyText, null),
  nationalId: field('nationalId', anyText, null),
  isNationalIdVerified: field('isNationalIdVerified', isTrue),
  birthDate: field('birthDate', orNull(calendarDay), null),
  gender: profileGenders[field('gender', orNull(anyInteger), null) ?? 0] ?? 'unknown',
  cityId: field('cityId', anyText, null),
  cityName: field('cityName', anyText, null),
  provinceName: field('provinceName', anyText, null),
  countryName: field('countryName', anyText, null),
  countryCode: field('countryCode', anyText, null),
  heightCm: field('heightCm', orNull(anyInteger), null),
  weightKg: field('weightKg', anyNumber, null),
  bloodType: field('bloodType', bloodType, null),
  visibility: new Set(profileInfoFields.filter((name) => json[`${name}Public`] === true)),
}))

const bloodType: JsonReader<UserProfileInfo['bloodType']> = (value) => {
  const wanted = anyText(value).trim().toUpperCase()
  return bloodTypes.find((type) => type === wanted) ?? null
}
