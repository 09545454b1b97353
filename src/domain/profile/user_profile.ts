/** One photo of a profile: its uploaded file, and what to show until it is loaded. */
export interface ProfileImage {
  fileId: string
  filePath: string
  totalSize: number
  mimeType: string
  blurHash: string
}

/** A user as others see them. Times are milliseconds since the epoch. */
export interface UserProfile {
  userId: string
  /** Cannot be undone: the user's personal data is removed as well. */
  isDeleted: boolean
  name: string
  userName: string | null
  bio: string | null
  /** In the order in which the service lists them. */
  images: readonly ProfileImage[]
  updatedAt: number
  /** The user's full name; null if it is unknown or not public. */
  securityFullName: string | null
  /** When the stored profile was last fetched. Null if it never was, or if it is known to be outdated. */
  chatFetchedAt: number | null
}

/** Where a part of a profile comes from: `chat` has the profile itself, `securityName` the full name. */
export type ProfileSource = 'chat' | 'securityName'

/**
 * Returns the newest photo: the one with the highest file id, because these ids grow with time. Null for a user who has
 * none or is deleted.
 */
export function newestImage({ isDeleted, images }: UserProfile): ProfileImage | null {
  if (isDeleted) return null
  const idOf = ({ fileId }: ProfileImage) => fileId.toLowerCase()
  return images.reduce<ProfileImage | null>(
    (newest, image) => (newest === null || idOf(image) > idOf(newest) ? image : newest),
    null,
  )
}
