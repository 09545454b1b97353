import type { Observable } from 'rxjs'
import type { AuthStateManager } from '@/application/account/auth_state_manager'
import { AccountContext } from '@/core/context/account_context'
import type { PushNotification } from '@/domain/notifications/push_notification'
import type { WorkspaceSelectionChange } from '@/domain/workspace/workspace_selection_repository'
import { whileCurrent } from '@/platform/promises/while_current'
import { within } from '@/platform/promises/within'

/**
 * Opens the page of a notification, wherever the user has tapped it: in the phone's list, on a banner, or in the inbox.
 */
export abstract class NotificationOpener {
  /** Resolves when the page is open, or when it is clear that it will not open. Errors are shown to the user. */
  abstract open(notification: PushNotification): Promise<void>
}

/** Awaits a promise, and then throws if the opening is obsolete. Has to be used for each `await`. */
export type StillOpening = ReturnType<typeof whileCurrent>

export interface OpeningServices {
  accounts: Pick<AuthStateManager, 'captureSession' | 'currentUserId' | 'authStateStream' | 'switchAccount'>
  /** Goes back to the home page. Returns false if a page stays open, for example because of unsaved input. */
  goHome: (still: StillOpening) => Promise<boolean>
  /** Resolves once it is known whether pages can be opened for the account. */
  waitUntilReady: (accountId: string) => Promise<boolean>
  workspaceSelections: Observable<WorkspaceSelectionChange>
  /** Called when the account is on screen, and in its `AccountContext`. */
  showPage: (notification: PushNotification, accountId: string, still: StillOpening) => Promise<void>
  onError: (error: unknown) => void
}

interface Opening {
  readonly key: string
  readonly accountId: string
  readonly isWorkspaceBound: boolean
  /** What is being opened: first the account of the notification, then its page. */
  step: 'account' | 'page'
  end: Promise<void>
}

const longestPreparation = 30_000

export class NotificationOpenerImpl extends NotificationOpener {
  private opening: Opening | null = null

  constructor(private readonly services: OpeningServices) {
    super()
    services.accounts.authStateStream.subscribe(() => this.onAccountChange())
    services.workspaceSelections.subscribe((change) => this.onSelection(change))
  }

  open(notification: PushNotification): Promise<void> {
    const { accountId: recipient, id, categoryType, isWorkspaceBound } = notification
    const accountId = recipient || this.services.accounts.currentUserId
    if (!accountId || categoryType === 'broadcast') return Promise.resolve()
    const key = `${accountId}:${id}`
    // The notification was tapped twice, for example on its banner and in the phone's list.
    if (this.opening?.key === key) return this.opening.end
    const opening: Opening = { key, accountId, isWorkspaceBound, step: 'account', end: Promise.resolve() }
    this.opening = opening
    opening.end = this.run(opening, notification)
    return opening.end
  }

  private async run(opening: Opening, notification: PushNotification): Promise<void> {
    const { accounts, goHome, waitUntilReady, showPage, onError } = this.services
    const { accountId } = opening
    const isSignedIn = accounts.captureSession(accountId)
    const isCurrent = () => this.opening === opening && isSignedIn?.() === true
    const still = whileCurrent(isCurrent)
    try {
      await still(undefined)
      const leadsHome = accountId !== accounts.currentUserId || notification.navigation === 'sportsHome'
      if (leadsHome && !(await still(goHome(still)))) return
      // Needed even if this account is on screen: an earlier opening may still be switching to another one.
      await still(accounts.switchAccount(accountId))
      opening.step = 'page'
      if (!(await still(waitUntilReady(accountId)))) return
      const page = AccountContext.run(accountId, () => showPage(notification, accountId, still))
      await within(longestPreparation, page)
    } catch (error) {
      if (isCurrent()) onError(error)
    } finally {
      if (this.opening === opening) this.opening = null
    }
  }

  /** Ends the opening of a page if its account is no longer on screen. */
  private onAccountChange(): void {
    const { opening } = this
    if (!opening || opening.step === 'account') return
    if (this.services.accounts.currentUserId !== opening.accountId) this.opening = null
  }

  /**
   * Ends the opening of a page in a workspace if the user selects a workspace meanwhile. Automatic selections do not
   * count, for example after the account's workspaces have loaded.
   */
  private onSelection({ accountId, origin }: WorkspaceSelectionChange): void {
    const { opening } = this
    if (origin === 'user' && opening?.isWorkspaceBound && accountId === opening.accountId) this.opening = null
  }
}
