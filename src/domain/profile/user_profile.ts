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
  /** For good: nothing of the person is left then. */
  isDeleted: boolean
  name: string
  userName: string | null
  bio: string | null
  /** In the order of the service. */
  images: readonly ProfileImage[]
  updatedAt: number
  /** From the security service, for whoever may see it. */
  securityFullName: string | null
  /** When the service last told all this; null for what was only written on this device. */
  chatFetchedAt: number | null
}

/** The services that know something of a user: the profile itself, or the full name. */
export type ProfileSource = 'chat' | 'securityName'

/** The photo that stands for the user: ids of files grow with time. Null without one. */
export function newestImage({ isDeleted, images }: UserProfile): ProfileImage | null {
  if (isDeleted) return null
  const idOf = ({ fileId }: ProfileImage) => fileId.toLowerCase()
  return images.reduce<ProfileImage | null>(
    (newest, image) => (newest === null || idOf(image) > idOf(newest) ? image : newest),
    null,
  )
}
