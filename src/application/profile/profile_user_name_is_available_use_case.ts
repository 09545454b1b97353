import { ValidationFailure } from '@/core/errors/failure'
import { failed, type Result } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { UserProfileRepository } from '@/domain/profile/user_profile_repository'

export class ProfileUserNameIsAvailableUseCase extends AccountUseCase<boolean, string> {
  constructor(private readonly profiles: UserProfileRepository) {
    super()
  }

  protected async execute(typed: string): Promise<Result<boolean>> {
    const userName = typed.toLowerCase().trim()
    if (userName === '') return failed(new ValidationFailure('errors.name_required'))
    return this.profiles.userNameIsAvailable(userName)
  }
}
