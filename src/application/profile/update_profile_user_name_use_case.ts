import type { SecureTimeService } from '@/application/device/secure_time_service'
import { AccountContext } from '@/core/context/account_context'
import type { Result } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { UserProfile } from '@/domain/profile/user_profile'
import type { UserProfileRepository } from '@/domain/profile/user_profile_repository'

/** Changes the account's user name, at the service first. Its capitals stay as typed. */
export class UpdateProfileUserNameUseCase extends AccountUseCase<UserProfile | null, string> {
  constructor(
    private readonly profiles: UserProfileRepository,
    private readonly time: SecureTimeService,
  ) {
    super()
  }

  protected async execute(typed: string): Promise<Result<UserProfile | null>> {
    const userName = typed.trim()
    const accepted = await this.profiles.upsertUserNameRemote(userName)
    if (!accepted.ok) return accepted
    const userId = AccountContext.currentId
    const saved = await this.profiles.updateLocal(userId, this.time.now(), { userName })
    return saved.ok ? this.profiles.getLocal(userId) : saved
  }
}
