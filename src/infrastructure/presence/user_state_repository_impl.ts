import type { Guard } from '@/core/errors/guard'
import { UserStateRepository } from '@/domain/presence/user_state_repository'
import type { UserStateRemoteDataSource } from './user_state_remote_data_source'

export class UserStateRepositoryImpl extends UserStateRepository {
  constructor(
    private readonly remote: UserStateRemoteDataSource,
    private readonly guard: Guard,
  ) {
    super()
  }

  getStates(userIds: readonly string[]) {
    return this.guard.runAsync(() => this.remote.getStates(userIds), {
      context: 'UserStateRepository.getStates',
    })
  }
}
