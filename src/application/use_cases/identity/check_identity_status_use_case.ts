/*
 * Tells how the account's key stands on this device: a local pair settles it as 'ready' without
 * being compared with the service, and otherwise the remote identity decides.
 */
import { AccountContext } from '@/core/context/account_context'
import { mapResult, type Result, success } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { IdentityStatus } from '@/domain/entities/identity/identity_status'
import type { IdentityRepository } from '@/domain/repositories/identity_repository'

/** Asks the service only when the device holds no key pair. */
export class CheckIdentityStatusUseCase extends AccountUseCase<IdentityStatus> {
  constructor(private readonly identities: IdentityRepository) {
    super()
  }

  protected async execute(): Promise<Result<IdentityStatus>> {
    const local = await this.identities.getLocalKeyPair(AccountContext.currentId)
    // A failed read must not count as a missing key, or a device that has one could be reported as
    // 'lost'.
    if (!local.ok) return local
    if (local.value) return success('ready')
    return mapResult(await this.identities.getRemoteIdentity(), (identity) => {
      if (!identity) return 'none'
      return identity.backup ? 'backedUp' : 'lost'
    })
  }
}
