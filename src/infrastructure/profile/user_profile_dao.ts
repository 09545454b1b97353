import type { Updateable } from 'kysely'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { UserProfileRow, UserProfiles } from '@/infrastructure/database/tables/user_profiles'

/** Asked right before a write: is the answer that brought the data still wanted? */
export type WriteCheck = () => boolean

/** The profile as the profile service tells it. */
export interface FetchedProfile {
  readonly userId: string
  readonly name: string
  readonly userName: string | null
  readonly bio: string | null
  /** The images as a JSON list; null keeps those that are stored. */
  readonly imageJson: string | null
  readonly updatedAt: number
  readonly isDeleted: boolean
  readonly fetchedAt: number | null
}

/**
 * The profiles of all users met so far. Answers for one user can come in any order, so each half of a row has a
 * revision: who read it before fetching passes it back, and the write is dropped when another came first. A
 * dropped write answers null. A deleted user stays deleted, whatever comes later.
 */
export class UserProfileDao {
  constructor(private readonly database: AppDatabase) {}

  async getByUserId(userId: string): Promise<UserProfileRow | null> {
    const profile = await this.database.query
      .selectFrom('user_profiles')
      .selectAll()
      .where('user_id', '=', userId)
      .executeTakeFirst()
    return profile ?? null
  }

  async getByUserIds(userIds: readonly string[]): Promise<UserProfileRow[]> {
    if (userIds.length === 0) return []
    return this.database.query
      .selectFrom('user_profiles')
      .selectAll()
      .where('user_id', 'in', userIds)
      .execute()
  }

  /** Several writes, all or none. */
  together<T>(write: () => Promise<T>): Promise<T> {
    return this.database.transaction(write)
  }

  upsertProfile(
    profile: FetchedProfile,
    { canWrite, expectedRevision }: { canWrite?: WriteCheck; expectedRevision?: number } = {},
  ): Promise<UserProfileRow | null> {
    const { userId } = profile
    return this.database.transaction(async () => {
      const stored = await this.getByUserId(userId)
      if (canWrite && !canWrite()) return null
      if (stored?.is_deleted) return stored
      if (profile.isDeleted) return this.markDeleted(userId, canWrite)
      const revision = stored?.chat_revision ?? 0
      if (expectedRevision !== undefined && expectedRevision !== revision) return null
      return this.write(userId, {
        name: profile.name,
        user_name: profile.userName,
        bio: profile.bio,
        image_json: profile.imageJson ?? stored?.image_json ?? '[]',
        updated_at: profile.updatedAt,
        chat_revision: revision + 1,
        chat_fetched_at: profile.fetchedAt ?? undefined,
      })
    })
  }

  /** The signed-in user's own edit; what is null stays as it is. */
  updateProfile(
    userId: string,
    edit: { name: string | null; userName: string | null; bio: string | null; updatedAt: number },
  ): Promise<void> {
    return this.database.transaction(async () => {
      const stored = await this.getByUserId(userId)
      if (!stored || stored.is_deleted) return
      await this.database.query
        .updateTable('user_profiles')
        .set({
          chat_revision: stored.chat_revision + 1,
          updated_at: edit.updatedAt,
          name: edit.name ?? undefined,
          user_name: edit.userName ?? undefined,
          bio: edit.bio ?? undefined,
        })
        .where('user_id', '=', userId)
        .execute()
    })
  }

  markDeleted(userId: string, canWrite?: WriteCheck): Promise<UserProfileRow | null> {
    return this.database.transaction(async () => {
      if (canWrite && !canWrite()) return null
      const stored = await this.getByUserId(userId)
      if (stored?.is_deleted) return stored
      return this.write(userId, {
        is_deleted: true,
        chat_revision: (stored?.chat_revision ?? 0) + 1,
        security_name_revision: (stored?.security_name_revision ?? 0) + 1,
        security_full_name: null,
        name: '—',
        user_name: null,
        bio: null,
        image_json: '[]',
        updated_at: Date.now(),
      })
    })
  }

  /** The full name from the identity lookup, for a user whose profile is known. */
  saveSecurityName(
    userId: string,
    name: { fullName: string | null; fetchedAt: number | null; expectedRevision: number },
    canWrite: WriteCheck,
  ): Promise<UserProfileRow | null> {
    return this.database.transaction(async () => {
      const stored = await this.getByUserId(userId)
      if (!canWrite() || !stored) return null
      if (stored.is_deleted) return stored
      if (stored.security_name_revision !== name.expectedRevision) return null
      const saved = await this.database.query
        .updateTable('user_profiles')
        .set({
          security_name_revision: name.expectedRevision + 1,
          security_full_name: name.fullName,
          security_name_fetched_at: name.fetchedAt,
        })
        .where('user_id', '=', userId)
        .returningAll()
        .executeTakeFirstOrThrow()
      return saved
    })
  }

  /** Inserts the row, or changes only the given columns of the one that is there. */
  private write(
    userId: string,
    columns: Updateable<UserProfiles> & { name: string; updated_at: number },
  ): Promise<UserProfileRow> {
    return this.database.query
      .insertInto('user_profiles')
      .values({ user_id: userId, ...columns })
      .onConflict((conflict) => conflict.column('user_id').doUpdateSet(columns))
      .returningAll()
      .executeTakeFirstOrThrow()
  }
}
