import { AccountContext } from '@/core/context/account_context'
import type { Result } from '@/core/errors/result'

/** An operation for one signed-in account. All work that it starts runs in the `AccountContext` of this account. */
export abstract class AccountUseCase<T, P = void> {
  call(accountId: string, params: P): Promise<Result<T>> {
    return AccountContext.run(accountId, () => this.execute(params))
  }

  protected abstract execute(params: P): Promise<Result<T>>
}
