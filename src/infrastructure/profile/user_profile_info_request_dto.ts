import { calendarDayToJson } from '@/core/json/calendar_day'
import { profileGenders } from '@/domain/profile/profile_gender'
import { profileInfoFields } from '@/domain/profile/profile_visibility'
import type { UserProfileInfo, UserProfileInfoEdit } from '@/domain/profile/user_profile_info'

/** The details as the user has edited them, with the revision that they are based on. */
export type UserProfileInfoRequestDto = UserProfileInfoEdit & Pick<UserProfileInfo, 'revision'>

export function userProfileInfoRequestToJson(request: UserProfileInfoRequestDto) {
  const { visibility, revision, fullName, nationalId, birthDate, gender } = request
  return {
    ...Object.fromEntries(profileInfoFields.map((field) => [`${field}Public`, visibility.has(field)])),
    revision,
    nationalId: nationalId?.trim() || null,
    fullName: fullName?.trim() || null,
    birthDate: birthDate && calendarDayToJson(birthDate),
    gender: profileGenders.indexOf(gender),
    cityId: request.cityId,
    heightCm: request.heightCm,
    weightKg: request.weightKg,
    bloodType: request.bloodType,
    // This type lets the compiler report fields that can be edited, but are missing here.
  } satisfies Record<Exclude<keyof UserProfileInfoRequestDto, 'visibility'>, unknown>
}
