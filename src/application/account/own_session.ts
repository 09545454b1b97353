import { AccountContext } from '@/core/context/account_context'
import { type Result, success } from '@/core/errors/result'
import { sessionIdOf } from './access_token'
import type { AuthStateManager } from './auth_state_manager'

/**
 * Ends this device's session on the server. If that succeeds, signs the account out here too, unless its token belongs
 * to another session by then: the user has signed in again meanwhile.
 */
export function endOwnSession(
  accounts: AuthStateManager,
  end: () => Promise<Result<boolean>>,
): Promise<Result<boolean>> {
  const accountId = AccountContext.currentId
  return accounts.whileLeaving(accountId, async () => {
    const session = sessionIdOf(await accounts.getAccessTokenFor(accountId))
    const result = await end()
    const token = await accounts.getAccessTokenFor(accountId)
    // A refused request has signed the account out here meanwhile. The user wants that anyway.
    const wasOver = token === null
    const isOver = wasOver || (result.ok && sessionIdOf(token) === session)
    if (isOver) await accounts.logoutAccount(accountId)
    return wasOver ? success(true) : result
  })
}
