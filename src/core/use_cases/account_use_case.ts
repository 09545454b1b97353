import { AccountContext } from '@/core/context/account_context'
import type { Result } from '@/core/errors/result'

/** An operation on behalf of one signed-in account: everything that it starts sees that account. */
export abstract class AccountUseCase<T, P = void> {
  call(accountId: string, params: P): Promise<Result<T>> {
    return AccountContext.run(accountId, () => this.execute(params))
  }

  protected abstract execute(params: P): Promise<Result<T>>
}
