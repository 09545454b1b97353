import type { Result } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { UserProfileRepository } from '@/domain/profile/user_profile_repository'

interface Params {
  userIds: readonly string[]
  /** In milliseconds. */
  maxAge: number
  /** Also refreshes the full names, which come from another service. */
  includeSecurityNames: boolean
  isActive: () => boolean
}

/** Brings the profiles of the users on screen up to date. */
export class RefreshProfilesUseCase extends AccountUseCase<void, Params> {
  constructor(private readonly profiles: UserProfileRepository) {
    super()
  }

  protected async execute({
    userIds,
    maxAge,
    includeSecurityNames,
    isActive,
  }: Params): Promise<Result<void>> {
    const profiles = await this.profiles.refreshProfiles(userIds, { source: 'chat', maxAge, isActive })
    if (!includeSecurityNames || !isActive()) return profiles
    const names = await this.profiles.refreshProfiles(userIds, { source: 'securityName', maxAge, isActive })
    return profiles.ok ? names : profiles
  }
}
