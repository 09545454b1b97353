import { defer, type Observable, startWith } from 'rxjs'
import type { AuthStateManager } from '@/application/account/auth_state_manager'
import { forAccount } from '@/core/context/account_context'
import type { WorkspaceSelectionOrigin } from '@/domain/workspace/workspace_selection_repository'
import { AccountMemberships, type MembershipSources } from './account_memberships'
import { AccountWorkspaces, type AccountWorkspacesState } from './account_workspaces'

export class AccountWorkspacesImpl extends AccountWorkspaces {
  private readonly memberships = new Map<string, AccountMemberships>()

  constructor(
    private readonly accounts: Pick<AuthStateManager, 'captureSession' | 'currentUserId'>,
    private readonly sources: Omit<MembershipSources, 'captureSession'>,
  ) {
    super()
  }

  current(accountId: string): AccountWorkspacesState {
    return this.of(accountId).state
  }

  watch(accountId: string): Observable<AccountWorkspacesState> {
    const memberships = this.of(accountId)
    return defer(() => memberships.stream.pipe(startWith(memberships.state)))
  }

  refresh(accountId: string, options?: { force?: boolean }): Promise<void> {
    return this.of(accountId).refresh(options)
  }

  ordered(accountId: string): Promise<void> {
    return this.of(accountId).ordered()
  }

  countOpenOrders(accountId: string, openOrders: number): Promise<void> {
    return this.of(accountId).countOpenOrders(openOrders)
  }

  async notified(
    accountId: string,
    { eventType, eventId }: { eventType: string; eventId: string },
  ): Promise<void> {
    const isAboutWorkspaces =
      eventType.startsWith('Workspace') || eventType === 'UserWorkspaceMembershipUpdated'
    if (!isAboutWorkspaces || !this.accounts.captureSession(accountId)) return
    await this.of(accountId).outdate(eventId)
    // Other accounts are refreshed when they come on screen.
    if (accountId === this.accounts.currentUserId) await this.refresh(accountId)
  }

  select(
    accountId: string,
    workspaceId: string,
    origin: WorkspaceSelectionOrigin = 'user',
  ): Promise<boolean> {
    return this.of(accountId).select(workspaceId, origin)
  }

  /** Called when the account has signed out. */
  forget(accountId: string): Promise<void> {
    return this.of(accountId).forget()
  }

  private of(accountId: string): AccountMemberships {
    const known = this.memberships.get(accountId)
    if (known) return known
    const memberships = new AccountMemberships(accountId, {
      ...this.sources,
      service: forAccount(accountId, this.sources.service),
      captureSession: () => this.accounts.captureSession(accountId),
    })
    this.memberships.set(accountId, memberships)
    return memberships
  }
}
