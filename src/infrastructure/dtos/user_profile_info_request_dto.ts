import { calendarDayToJson } from '@/core/json/calendar_day'
import { profileGenders } from '@/domain/entities/security/profile_gender'
import { profileInfoFields } from '@/domain/entities/security/profile_visibility'
import type { UserProfileInfo } from '@/domain/entities/security/user_profile_info'

/** The details as the user has edited them. */
export type UserProfileInfoRequestDto = Pick<
  UserProfileInfo,
  | 'fullName'
  | 'nationalId'
  | 'birthDate'
  | 'gender'
  | 'cityId'
  | 'heightCm'
  | 'weightKg'
  | 'bloodType'
  | 'visibility'
> & {
  /** Null when none were loaded before. */
  revision: number | null
}

export function userProfileInfoRequestToJson(request: UserProfileInfoRequestDto): Record<string, unknown> {
  const { visibility, fullName, nationalId, birthDate, gender } = request
  return {
    ...Object.fromEntries(profileInfoFields.map((field) => [`${field}Public`, visibility.has(field)])),
    revision: request.revision,
    nationalId: nationalId?.trim() || null,
    fullName: fullName?.trim() || null,
    birthDate: birthDate && calendarDayToJson(birthDate),
    gender: profileGenders.indexOf(gender),
    cityId: request.cityId,
    heightCm: request.heightCm,
    weightKg: request.weightKg,
    bloodType: request.bloodType,
  }
}
