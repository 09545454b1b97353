import { AccountContext } from '@/core/context/account_context'
import type { Result } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { RegisteredKey } from './registered_key'

/** The base of the use cases that may change an account's key. Those of the same account run one after another. */
export abstract class IdentityChangeUseCase<T, P = void> extends AccountUseCase<T, P> {
  constructor(protected readonly registeredKey: RegisteredKey) {
    super()
  }

  protected execute(params: P): Promise<Result<T>> {
    const accountId = AccountContext.currentId
    return this.registeredKey.inTurn(accountId, () => this.change(accountId, params))
  }

  protected abstract change(accountId: string, params: P): Promise<Result<T>>
}
