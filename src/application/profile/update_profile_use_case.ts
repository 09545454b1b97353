import type { SecureTimeService } from '@/application/device/secure_time_service'
import { AccountContext } from '@/core/context/account_context'
import type { Result } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { ProfileEdit, UserProfileRepository } from '@/domain/profile/user_profile_repository'

/** Changes the account's name or bio, at the service first. */
export class UpdateProfileUseCase extends AccountUseCase<void, Pick<ProfileEdit, 'name' | 'bio'>> {
  constructor(
    private readonly profiles: UserProfileRepository,
    private readonly time: SecureTimeService,
  ) {
    super()
  }

  protected async execute(edit: Pick<ProfileEdit, 'name' | 'bio'>): Promise<Result<void>> {
    const accepted = await this.profiles.upsertRemote(edit)
    // If the accepted change cannot be stored here, this is still a success: the next refresh brings it.
    if (accepted.ok) await this.profiles.updateLocal(AccountContext.currentId, this.time.now(), edit)
    return accepted
  }
}
