import type { SecureTimeService } from '@/application/device/secure_time_service'
import { AccountContext } from '@/core/context/account_context'
import type { Result } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { UserProfileRepository } from '@/domain/profile/user_profile_repository'

/** Changes the account's user name, at the service first. Capital letters stay as typed. */
export class UpdateProfileUserNameUseCase extends AccountUseCase<void, string> {
  constructor(
    private readonly profiles: UserProfileRepository,
    private readonly time: SecureTimeService,
  ) {
    super()
  }

  protected async execute(typed: string): Promise<Result<void>> {
    const userName = typed.trim()
    const accepted = await this.profiles.upsertUserNameRemote(userName)
    // If the accepted change cannot be stored here, this is still a success: the next refresh brings it.
    if (accepted.ok) await this.profiles.updateLocal(AccountContext.currentId, this.time.now(), { userName })
    return accepted
  }
}
