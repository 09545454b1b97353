import type { SecureTimeService } from '@/application/device/secure_time_service'
import { AccountContext } from '@/core/context/account_context'
import { AuthenticationFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success, valueOr } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { UserProfile } from '@/domain/profile/user_profile'
import type { UserProfileRepository } from '@/domain/profile/user_profile_repository'

const maxLength = 50

interface Params {
  /** As typed. */
  name: string
  isActive: () => boolean
}

/** Sets the name that others see. If this device has no profile of the account yet, creates one. */
export class UpsertProfileNameUseCase extends AccountUseCase<UserProfile | null, Params> {
  constructor(
    private readonly profiles: UserProfileRepository,
    private readonly time: SecureTimeService,
  ) {
    super()
  }

  protected async execute({ name: typed, isActive }: Params): Promise<Result<UserProfile | null>> {
    const name = typed.trim()
    if (name === '') return failed(new ValidationFailure('errors.name_required'))
    if (name.length > maxLength) return failed(new ValidationFailure('errors.profile_name_too_long'))
    if (!isActive()) return failed(new AuthenticationFailure())
    const accepted = await this.profiles.upsertRemote({ name })
    if (!accepted.ok) return accepted
    // If the accepted change cannot be stored or read here, this is still a success: the next refresh brings it.
    await this.saveLocally(name)
    return success(valueOr(await this.profiles.getLocal(AccountContext.currentId), null))
  }

  private async saveLocally(name: string): Promise<Result<void>> {
    const userId = AccountContext.currentId
    const updatedAt = this.time.now()
    const stored = await this.profiles.getLocal(userId)
    if (!stored.ok) return stored
    if (stored.value) return this.profiles.updateLocal(userId, updatedAt, { name })
    return this.profiles.upsert({
      userId,
      isDeleted: false,
      name,
      userName: null,
      bio: null,
      images: [],
      updatedAt,
      securityFullName: null,
      chatFetchedAt: null,
    })
  }
}
