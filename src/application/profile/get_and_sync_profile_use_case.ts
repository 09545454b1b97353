import type { Result } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { UserProfile } from '@/domain/profile/user_profile'
import type { UserProfileRepository } from '@/domain/profile/user_profile_repository'

const maxAge = 300_000

interface Params {
  userId: string
  isActive: () => boolean
}

/**
 * Returns the stored profile, however old it is. If there is none, fetches it. Null, for example, for an unknown user.
 */
export class GetAndSyncProfileUseCase extends AccountUseCase<UserProfile | null, Params> {
  constructor(private readonly profiles: UserProfileRepository) {
    super()
  }

  protected async execute({ userId, isActive }: Params): Promise<Result<UserProfile | null>> {
    const stored = await this.profiles.getLocal(userId)
    if (stored.ok && stored.value) return stored
    const fetched = await this.profiles.refreshProfiles([userId], { source: 'chat', maxAge, isActive })
    return fetched.ok ? this.profiles.getLocal(userId) : fetched
  }
}
