import type { Result } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { UserProfile } from '@/domain/profile/user_profile'
import type { UserProfileRepository } from '@/domain/profile/user_profile_repository'

interface Params {
  userId: string
  isActive: () => boolean
}

/** Fetches the profile now. Null for a user whom nobody knows. */
export class RefreshProfileUseCase extends AccountUseCase<UserProfile | null, Params> {
  constructor(private readonly profiles: UserProfileRepository) {
    super()
  }

  protected async execute({ userId, isActive }: Params): Promise<Result<UserProfile | null>> {
    const fetched = await this.profiles.refreshProfiles([userId], { source: 'chat', maxAge: 0, isActive })
    return fetched.ok ? this.profiles.getLocal(userId) : fetched
  }
}
