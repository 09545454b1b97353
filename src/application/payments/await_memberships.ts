import type { AccountWorkspaces } from '@/application/workspace/account_workspaces'
import { wait } from '@/platform/promises/wait'

/** In milliseconds. */
const pause = 5000
const mostLooks = 24

/** A membership opens some seconds after it was paid: until then its order counts as open. */
export async function awaitMemberships(
  workspaces: Pick<AccountWorkspaces, 'refresh' | 'current'>,
  accountId: string,
  isCurrent: () => boolean,
): Promise<void> {
  for (let look = 0; look < mostLooks && isCurrent(); look++) {
    if (look > 0) await wait(pause)
    await workspaces.refresh(accountId, { force: true })
    if (workspaces.current(accountId).openOrders === 0) return
  }
}
