import { CryptoKeyMismatchFailure } from '@/core/errors/failure'
import { type Result, success } from '@/core/errors/result'
import type { IdentityRepository } from '@/domain/keys/identity_repository'
import type { IdentityStatus } from '@/domain/keys/identity_status'
import { IdentityChangeUseCase } from './identity_change_use_case'
import type { RegisteredKey } from './registered_key'

export interface CheckIdentityStatusParams {
  /** Another device may have changed the key: the one that this device holds says nothing. */
  readonly mayBeReplaced: boolean
}

/** Whether the account can work with its key here. Needs no network where the device holds the key. */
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
    // The registered key may be here without being known as such: the answer to its change was lost.
    const confirmed = await this.registeredKey.confirm(accountId)
    if (confirmed.ok) return success('ready')
    if (!(confirmed.failure instanceof CryptoKeyMismatchFailure)) return confirmed
    return success(remote.value.backup ? 'backedUp' : 'lost')
  }
}
