import type { SecureTimeService } from '@/application/device/secure_time_service'
import { AccountContext } from '@/core/context/account_context'
import type { Result } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { UserProfileRepository } from '@/domain/profile/user_profile_repository'

/** Changes the account's user name, at the service first. Its capitals stay as typed. */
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
    // A yes stays one: where this cannot be noted here, it comes from the service.
    if (accepted.ok) await this.profiles.updateLocal(AccountContext.currentId, this.time.now(), { userName })
    return accepted
  }
}
