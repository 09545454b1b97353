import type { Filled, Flag, Row, Table } from '@/platform/database/table'

/**
 * The public profiles of users that this device has met. A row combines data of two services, each with a revision and
 * a fetch time of its own: `chat_…` for the profile, `security_…` for the full name.
 */
export interface UserProfiles {
  user_id: string
  /** Whether the account was deleted. Its row stays, so that an older answer cannot restore the profile. */
  is_deleted: Filled<Flag>
  chat_revision: Filled<number>
  security_name_revision: Filled<number>
  security_full_name: string | null
  chat_fetched_at: number | null
  security_name_fetched_at: number | null
  name: string
  user_name: string | null
  bio: string | null
  /** The images as a JSON list. */
  image_json: string | null
  /** When the profile was last changed: as the profile service reports it, or the time of a change on this device. */
  updated_at: number
}

export type UserProfileRow = Row<UserProfiles>

export const userProfiles: Table<UserProfiles> = {
  create: [
    `CREATE TABLE IF NOT EXISTS "user_profiles" (
      "user_id" TEXT NOT NULL,
      "is_deleted" INTEGER NOT NULL DEFAULT 0 CHECK ("is_deleted" IN (0, 1)),
      "chat_revision" INTEGER NOT NULL DEFAULT 0,
      "security_name_revision" INTEGER NOT NULL DEFAULT 0,
      "security_full_name" TEXT NULL,
      "chat_fetched_at" INTEGER NULL,
      "security_name_fetched_at" INTEGER NULL,
      "name" TEXT NOT NULL,
      "user_name" TEXT NULL,
      "bio" TEXT NULL,
      "image_json" TEXT NULL,
      "updated_at" INTEGER NOT NULL,
      PRIMARY KEY ("user_id")
    )`,
    'CREATE INDEX idx_user_profiles_user_id ON user_profiles (user_id)',
    'CREATE INDEX idx_user_profiles_updated_at ON user_profiles (updated_at)',
  ],
  hasFollowedRows: true,
  limits: {
    user_id: [36, 36],
    name: [1, 50],
    user_name: [0, 20],
    bio: [0, 1024],
    // No limit for the number of photos: a profile that exceeds a limit is not stored, and its owner could not enter
    // the application.
    image_json: [2, Number.POSITIVE_INFINITY],
  },
}
