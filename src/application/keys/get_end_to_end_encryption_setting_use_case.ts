import { mapResult, type Result } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { IdentityRepository } from '@/domain/keys/identity_repository'

/** Asks the service whether it has a backup of the account's key. */
export class GetEndToEndEncryptionSettingUseCase extends AccountUseCase<boolean> {
  constructor(private readonly identities: IdentityRepository) {
    super()
  }

  protected async execute(): Promise<Result<boolean>> {
    return mapResult(await this.identities.getRemoteIdentity(), (identity) => Boolean(identity?.backup))
  }
}
