import type { SecureTimeService } from '@/application/device/secure_time_service'
import { AccountContext } from '@/core/context/account_context'
import type { Result } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { UserProfile } from '@/domain/profile/user_profile'
import type { ProfileEdit, UserProfileRepository } from '@/domain/profile/user_profile_repository'

/** Changes the account's name or bio, at the service first. */
export class UpdateProfileUseCase extends AccountUseCase<
  UserProfile | null,
  Pick<ProfileEdit, 'name' | 'bio'>
> {
  constructor(
    private readonly profiles: UserProfileRepository,
    private readonly time: SecureTimeService,
  ) {
    super()
  }

  protected async execute(edit: Pick<ProfileEdit, 'name' | 'bio'>): Promise<Result<UserProfile | null>> {
    const accepted = await this.profiles.upsertRemote(edit)
    if (!accepted.ok) return accepted
    const userId = AccountContext.currentId
    const saved = await this.profiles.updateLocal(userId, this.time.now(), edit)
    return saved.ok ? this.profiles.getLocal(userId) : saved
  }
}
