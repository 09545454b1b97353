import type { Observable } from 'rxjs'
import type { AuthStateManager } from '@/application/account/auth_state_manager'
import { AccountContext } from '@/core/context/account_context'
import type { PushNotification } from '@/domain/notifications/push_notification'
import type { WorkspaceSelectionChange } from '@/domain/workspace/workspace_selection_repository'
import { whileCurrent } from '@/platform/promises/while_current'
import { within } from '@/platform/promises/within'

/** The only road from a notification to its page: tapped in the phone's list, on the banner, or in the inbox. */
export abstract class NotificationOpener {
  /** Completes when its page is open, or another opening has overtaken it. What goes wrong is told to the user. */
  abstract open(notification: PushNotification): Promise<void>
}

/** Put around each wait, it ends an opening that nobody wants any more. */
export type StillOpening = ReturnType<typeof whileCurrent>

export interface OpeningServices {
  accounts: Pick<AuthStateManager, 'captureSession' | 'currentUserId' | 'authStateStream' | 'switchAccount'>
  /** Another account's pages take the place of the open ones. False when the user would rather stay. */
  leavePages: () => Promise<boolean>
  /** Whether pages can be opened for the account, once that is known. */
  waitUntilReady: (accountId: string) => Promise<boolean>
  workspaceSelections: Observable<WorkspaceSelectionChange>
  /** Runs on behalf of the account, which is on screen. */
  showPage: (notification: PushNotification, accountId: string, still: StillOpening) => Promise<void>
  onError: (error: unknown) => void
}

interface Opening {
  readonly key: string
  readonly accountId: string
  readonly isWorkspaceBound: boolean
  /** What comes on screen next. */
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
    // Two taps, or the tap on the banner beside the one in the phone's list.
    if (this.opening?.key === key) return this.opening.end
    const opening: Opening = { key, accountId, isWorkspaceBound, step: 'account', end: Promise.resolve() }
    this.opening = opening
    opening.end = this.run(opening, notification)
    return opening.end
  }

  private async run(opening: Opening, notification: PushNotification): Promise<void> {
    const { accounts, leavePages, waitUntilReady, showPage, onError } = this.services
    const { accountId } = opening
    const isSignedIn = accounts.captureSession(accountId)
    const isCurrent = () => this.opening === opening && isSignedIn?.() === true
    const still = whileCurrent(isCurrent)
    try {
      await still(undefined)
      if (accountId !== accounts.currentUserId && !(await still(leavePages()))) return
      // Also when it is on screen: the switch of an opening that was overtaken may be under way.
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

  /** The user has gone to another account meanwhile. */
  private onAccountChange(): void {
    const { opening } = this
    if (!opening || opening.step === 'account') return
    if (this.services.accounts.currentUserId !== opening.accountId) this.opening = null
  }

  /** One that is chosen by itself, as when the account's workspaces have just come, gives way to the page's own. */
  private onSelection({ accountId, origin }: WorkspaceSelectionChange): void {
    const { opening } = this
    if (origin === 'user' && opening?.isWorkspaceBound && accountId === opening.accountId) this.opening = null
  }
}
