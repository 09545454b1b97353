import { FormatException } from '@/core/exceptions/format_exception'
import { integer, isTrue, list, object, text } from '@/core/json/json_reader'
import type { ProfileImage } from '@/domain/profile/user_profile'
import { deviceTime } from '@/platform/calendar/device_time'
import { readProfileImage } from './profile_image_dto'

/** A user's profile as the chat service returns it. */
export interface UserProfileDto {
  userId: string
  isDeleted: boolean
  name: string
  /** Milliseconds since 1970. */
  updatedAt: number
  userName: string | null
  bio: string | null
  /** Null if the service has left out the photos. The stored ones stay then. */
  images: ProfileImage[] | null
}

export const readUserProfile = object<UserProfileDto>((field, json) => ({
  userId: field('user_id', text),
  isDeleted: field('is_deleted', isTrue) || (json.deleted_at ?? null) !== null,
  name: field('name', text),
  updatedAt: field('updated_at', integer, deviceTime().getTime()),
  userName: field('user_name', text, null),
  bio: field('bio', text, null),
  images: readImages(json.images),
}))

function readImages(value: unknown): ProfileImage[] | null {
  if (value === undefined) return null
  if (!Array.isArray(value)) throw new FormatException('Profile has an invalid gallery')
  return list(readProfileImage)(value, 'images')
}
