import type { AccountWorkspaces } from '@/application/workspace/account_workspaces'
import { wait } from '@/platform/promises/wait'

/** In milliseconds. */
const pause = 5000
const mostLooks = 24

/** Refreshes the workspaces for a while after a payment, because a membership begins some seconds later. */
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
