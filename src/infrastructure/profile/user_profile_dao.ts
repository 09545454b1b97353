import type { Observable } from 'rxjs'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { UserProfileRow, UserProfiles } from '@/infrastructure/database/tables/user_profiles'
import { deviceTime } from '@/platform/calendar/device_time'
import type { RowChanges } from '@/platform/database/table'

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

  getByUserId(userId: string): Promise<UserProfileRow | null> {
    return this.database.first('SELECT * FROM user_profiles WHERE user_id=?', [userId])
  }

  async getByUserIds(userIds: readonly string[]): Promise<UserProfileRow[]> {
    if (userIds.length === 0) return []
    return this.database.all(
      'SELECT * FROM user_profiles WHERE user_id IN (SELECT value FROM json_each(?))',
      [JSON.stringify(userIds)],
    )
  }

  /** What each commit has touched, for `getInRows`. */
  get changedRows(): Observable<ReadonlySet<number>> {
    return this.database.watchRows('user_profiles')
  }

  getInRows(rows: ReadonlySet<number>): Promise<UserProfileRow[]> {
    return this.database.all('SELECT * FROM user_profiles WHERE rowid IN (SELECT value FROM json_each(?))', [
      JSON.stringify([...rows]),
    ])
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
    return this.edit(userId, () => ({
      updated_at: edit.updatedAt,
      name: edit.name ?? undefined,
      user_name: edit.userName ?? undefined,
      bio: edit.bio ?? undefined,
    }))
  }

  /** The service may know better by now: the next who looks asks it. `editImages` changes what is known already. */
  outdate(userId: string, editImages = (imageJson: string | null) => imageJson): Promise<void> {
    return this.edit(userId, ({ image_json }) => ({
      chat_fetched_at: null,
      image_json: editImages(image_json),
    }))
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
        updated_at: deviceTime().getTime(),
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
      return this.database.update(
        'user_profiles',
        { user_id: userId },
        {
          security_name_revision: name.expectedRevision + 1,
          security_full_name: name.fullName,
          security_name_fetched_at: name.fetchedAt,
        },
      )
    })
  }

  private edit(userId: string, change: (stored: UserProfileRow) => RowChanges<UserProfiles>): Promise<void> {
    return this.database.transaction(async () => {
      const stored = await this.getByUserId(userId)
      if (!stored || stored.is_deleted) return
      const columns = { chat_revision: stored.chat_revision + 1, ...change(stored) }
      await this.database.update('user_profiles', { user_id: userId }, columns)
    })
  }

  private write(
    userId: string,
    columns: RowChanges<UserProfiles> & { name: string; updated_at: number },
  ): Promise<UserProfileRow> {
    return this.database.upsert('user_profiles', { user_id: userId, ...columns })
  }
}
