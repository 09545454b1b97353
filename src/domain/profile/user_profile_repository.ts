import type { Observable } from 'rxjs'
import type { Result } from '@/core/errors/result'
import type { CancellationToken } from '@/core/network/cancellation_token'
import type { ProfileImage, ProfileSource, UserProfile } from './user_profile'

export interface ProfileRefresh {
  source: ProfileSource
  /** In milliseconds. A profile that was fetched more recently is not fetched again. */
  maxAge: number
  /** Once this returns false, nothing more is fetched or stored for this caller. */
  isActive: () => boolean
}

/** A user's changes to their own profile. Fields that are left out stay as they are. */
export interface ProfileEdit {
  name?: string
  userName?: string
  bio?: string
}

/**
 * Gives access to the profiles of users: to the stored ones, which screens show, and to the services, which may have
 * newer ones. Requests are made for the account of the current `AccountContext`.
 */
export abstract class UserProfileRepository {
  /** Returns null if no profile of the user is stored. */
  abstract getLocal(userId: string): Promise<Result<UserProfile | null>>
  /** Emits the user's stored profile after each change, but not the current one. */
  abstract watchProfile(userId: string): Observable<UserProfile>
  /** Fetches the profiles that are missing or too old. Simultaneous requests for the same user become one. */
  abstract refreshProfiles(userIds: readonly string[], refresh: ProfileRefresh): Promise<Result<void>>
  abstract upsert(profile: UserProfile): Promise<Result<void>>
  /** Changes the stored profile. Does nothing if there is none, or if the user is deleted. */
  abstract updateLocal(userId: string, updatedAt: number, edit: ProfileEdit): Promise<Result<void>>
  abstract markDeleted(userId: string): Promise<Result<void>>

  /** Fetches a profile without storing it. Only the deletion of a user is stored. Returns null for an unknown user. */
  abstract getRemote(userId: string): Promise<Result<UserProfile | null>>
  abstract getUserIdByUserName(userName: string): Promise<Result<string | null>>
  abstract userNameIsAvailable(userName: string): Promise<Result<boolean>>

  abstract upsertRemote(edit: Omit<ProfileEdit, 'userName'>): Promise<Result<void>>
  abstract upsertUserNameRemote(userName: string): Promise<Result<void>>
  abstract addPhotoToRemote(image: ProfileImage, cancelToken?: CancellationToken): Promise<Result<void>>
  abstract deletePhotoFromRemote(fileId: string, cancelToken?: CancellationToken): Promise<Result<void>>
}
