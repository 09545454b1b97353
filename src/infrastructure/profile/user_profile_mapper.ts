import { list, parseJson } from '@/core/json/json_reader'
import { readStoredProfileImage } from '@/domain/profile/stored_profile_image'
import type { ProfileImage, UserProfile } from '@/domain/profile/user_profile'
import type { UserProfileRow } from '@/infrastructure/database/tables/user_profiles'

export function toUserProfile(row: UserProfileRow): UserProfile {
  return {
    userId: row.user_id,
    isDeleted: row.is_deleted === 1,
    name: row.name,
    userName: row.user_name,
    bio: row.bio,
    images: readImages(row.image_json),
    updatedAt: row.updated_at,
    securityFullName: row.security_full_name,
    chatFetchedAt: row.chat_fetched_at,
  }
}

export const readImages = (imageJson: string | null): ProfileImage[] =>
  imageJson ? parseJson(imageJson, list(readStoredProfileImage), 'image_json') : []

/** Returns the photos as JSON in the stored format, which differs from that of the service. */
export function imagesToStoredJson(images: readonly ProfileImage[]): string {
  return JSON.stringify(
    images.map(({ fileId, filePath, totalSize, blurHash, mimeType }) => ({
      fileId,
      filePath,
      totalSize,
      blurHash,
      mimeType,
    })),
  )
}
