import { AccountContext } from '@/core/context/account_context'
import { type Result, success } from '@/core/errors/result'
import { sessionIdOf } from './access_token'
import type { AuthStateManager } from './auth_state_manager'

/**
 * Ends this device's session on the server, then signs the account out here too, unless its token belongs to
 * another session by then: the user has signed in anew meanwhile.
 */
export function endOwnSession(
  accounts: AuthStateManager,
  end: () => Promise<Result<boolean>>,
): Promise<Result<boolean>> {
  const accountId = AccountContext.currentId
  const presentSession = async () => sessionIdOf(await accounts.getAccessTokenFor(accountId))
  return accounts.whileLeaving(accountId, async () => {
    const session = await presentSession()
    const result = await end()
    // The service had ended the session before. Its refusal has signed the account out here; the user wishes it too.
    const wasOver = !result.ok && !(await accounts.getAccessTokenFor(accountId))
    const isOver = wasOver || (result.ok && (await presentSession()) === session)
    if (isOver) await accounts.logoutAccount(accountId)
    return wasOver ? success(true) : result
  })
}
