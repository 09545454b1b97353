import { calendarDayToJson } from '@/core/json/calendar_day'
import { profileGenders } from '@/domain/profile/profile_gender'
import { profileInfoFields } from '@/domain/profile/profile_visibility'
import {
  profileFieldsSentAsTheyAre,
  type UserProfileInfo,
  type UserProfileInfoEdit,
} from '@/domain/profile/user_profile_info'

/** The details as the user has edited them, with the revision that they are based on. */
export type UserProfileInfoRequestDto = UserProfileInfoEdit & Pick<UserProfileInfo, 'revision'>

export function userProfileInfoRequestToJson(request: UserProfileInfoRequestDto): Record<string, unknown> {
  const { visibility, fullName, nationalId, birthDate, gender, revision } = request
  return {
    ...Object.fromEntries(profileFieldsSentAsTheyAre.map((field) => [field, request[field]])),
    revision,
    ...Object.fromEntries(profileInfoFields.map((field) => [`${field}Public`, visibility.has(field)])),
    nationalId: nationalId?.trim() || null,
    fullName: fullName?.trim() || null,
    birthDate: birthDate && calendarDayToJson(birthDate),
    gender: profileGenders.indexOf(gender),
  }
}
