import type { Observable } from 'rxjs'
import type { Result } from '@/core/errors/result'
import type { CancellationToken } from '@/core/network/cancellation_token'
import type { ProfileImage, ProfileSource, UserProfile } from './user_profile'

export interface ProfileRefresh {
  source: ProfileSource
  /** In milliseconds. A profile that was fetched more recently is not fetched again. */
  maxAge: number
  /** Nothing is fetched or stored once this answers false. */
  isActive: () => boolean
}

/** What a user changes of their own profile; what is left out stays as it is. */
export interface ProfileEdit {
  name?: string
  userName?: string
  bio?: string
}

/**
 * The one way to the profiles of users: the stored ones, which screens show, and the services that know better.
 * What is sent to a service is sent for the account of the running context.
 */
export abstract class UserProfileRepository {
  /** Null for a user who has not been met yet. */
  abstract getLocal(userId: string): Promise<Result<UserProfile | null>>
  /** Each profile of the user that is stored from now on. */
  abstract watchProfile(userId: string): Observable<UserProfile>
  /** Fetches what is too old. Requests for the same user at the same time become one. */
  abstract refreshProfiles(userIds: readonly string[], refresh: ProfileRefresh): Promise<Result<void>>
  abstract upsert(profile: UserProfile): Promise<Result<void>>
  /** Changes a stored profile; nothing happens without one. */
  abstract updateLocal(userId: string, updatedAt: number, edit: ProfileEdit): Promise<Result<void>>
  abstract markDeleted(userId: string): Promise<Result<void>>

  /** Asks the service and stores nothing, unless the user turns out to be gone. Null when it knows no such user. */
  abstract getRemote(userId: string): Promise<Result<UserProfile | null>>
  abstract getUserIdByUserName(userName: string): Promise<Result<string | null>>
  abstract userNameIsAvailable(userName: string): Promise<Result<boolean>>

  abstract upsertRemote(edit: Omit<ProfileEdit, 'userName'>): Promise<Result<void>>
  abstract upsertUserNameRemote(userName: string): Promise<Result<void>>
  abstract addPhotoToRemote(image: ProfileImage, cancelToken?: CancellationToken): Promise<Result<void>>
  abstract deletePhotoFromRemote(fileId: string, cancelToken?: CancellationToken): Promise<Result<void>>
}
