/*
 * Looks up the states of several users in one request.
 */
import type { Result } from '@/core/errors/result'
import type { UserState } from './user_state'

export abstract class UserStateRepository {
  abstract getStates(userIds: readonly string[]): Promise<Result<UserState[]>>
}
