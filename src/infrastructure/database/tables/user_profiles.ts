import type { Filled, Flag, Row, Table } from '@/platform/database/table'

/**
 * The public profiles of all users met so far. Each row has two halves from two services, with a revision and a
 * time of fetching each: the profile ("chat") and the full name ("security").
 */
export interface UserProfiles {
  user_id: string
  /** The account is gone; the row stays to keep older answers from reviving it. */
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
  /** The profile's last change, as the profile service tells it. */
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
    // However many photos there are: a profile that cannot be stored would keep its owner out.
    image_json: [2, Number.POSITIVE_INFINITY],
  },
}
