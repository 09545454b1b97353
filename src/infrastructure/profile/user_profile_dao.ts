import type { Observable } from 'rxjs'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { UserProfileRow, UserProfiles } from '@/infrastructure/database/tables/user_profiles'
import { deviceTime } from '@/platform/calendar/device_time'
import type { RowChanges } from '@/platform/database/table'

/** Called right before a write. Returns whether the fetched data is still wanted. */
export type WriteCheck = () => boolean

/** The part of a stored profile that comes from the chat service. */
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
 * Stores the profiles of users. A row combines data of two services, which can arrive in any order, so each part has a
 * revision. Callers who fetch a profile read the revision first, and pass it to the write, which stores nothing and
 * returns null if another write came first. A deleted user stays deleted.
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

  /** Emits the rows that each commit has changed, for `getInRows`. */
  get changedRows(): Observable<ReadonlySet<number>> {
    return this.database.watchRows('user_profiles')
  }

  getInRows(rows: ReadonlySet<number>): Promise<UserProfileRow[]> {
    return this.database.all('SELECT * FROM user_profiles WHERE rowid IN (SELECT value FROM json_each(?))', [
      JSON.stringify([...rows]),
    ])
  }

  /** Runs several writes in one transaction: all are stored, or none. */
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

  /** Stores an edit by the signed-in user. Fields that are null stay as they are. */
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

  /**
   * Marks the profile as outdated, so that it is fetched again. `editImages` applies a known change to the stored
   * images.
   */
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

  /** Stores the full name from the identity lookup, if the user's profile is stored. */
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
