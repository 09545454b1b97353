import { CryptoKeyMismatchFailure } from '@/core/errors/failure'
import { type Result, success } from '@/core/errors/result'
import type { IdentityRepository } from '@/domain/keys/identity_repository'
import type { IdentityStatus } from '@/domain/keys/identity_status'
import { IdentityChangeUseCase } from './identity_change_use_case'
import type { RegisteredKey } from './registered_key'

export interface CheckIdentityStatusParams {
  /** Asks the service even if this device holds a key, because another device may have replaced it. */
  readonly mayBeReplaced: boolean
}

/** Returns whether the account's key is on this device. If it is, only `mayBeReplaced` needs a network. */
export class CheckIdentityStatusUseCase extends IdentityChangeUseCase<
  IdentityStatus,
  CheckIdentityStatusParams
> {
  constructor(
    private readonly identities: IdentityRepository,
    registeredKey: RegisteredKey,
  ) {
    super(registeredKey)
  }

  protected async change(
    accountId: string,
    { mayBeReplaced }: CheckIdentityStatusParams,
  ): Promise<Result<IdentityStatus>> {
    const local = await this.identities.getLocalKeyPair(accountId)
    if (!local.ok) return local
    if (local.value && !mayBeReplaced) return success('ready')
    const remote = await this.identities.getRemoteIdentity()
    if (!remote.ok) return remote
    if (!remote.value) return success('none')
    // This device may hold the registered key without knowing it, if the answer to its registration was lost.
    const confirmed = await this.registeredKey.confirm(accountId)
    if (confirmed.ok) return success('ready')
    if (!(confirmed.failure instanceof CryptoKeyMismatchFailure)) return confirmed
    return success(remote.value.backup ? 'backedUp' : 'lost')
  }
}
