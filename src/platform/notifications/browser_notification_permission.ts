import { Subject } from 'rxjs'
import { NotificationPermission, type NotificationPermissionState } from './notification_permission'

const states = { granted: 'allowed', denied: 'refused', default: 'undecided' } as const

export class BrowserNotificationPermission extends NotificationPermission {
  private readonly changes = new Subject<NotificationPermissionState>()
  readonly changes$ = this.changes.asObservable()
  private known = this.state
  /** Kept here, because a `PermissionStatus` that has been garbage-collected reports no changes. */
  private status: PermissionStatus | undefined

  constructor() {
    super()
    if (this.state !== 'unsupported') void this.follow()
  }

  get state(): NotificationPermissionState {
    return 'Notification' in globalThis ? states[Notification.permission] : 'unsupported'
  }

  /** Only right after a tap. Browsers treat any other request as spam, and the user could not be asked again. */
  get canAsk(): boolean {
    return this.state === 'undecided' && navigator.userActivation.isActive
  }

  async request(): Promise<void> {
    if (!this.canAsk) return
    await Notification.requestPermission()
    this.look()
  }

  private async follow(): Promise<void> {
    this.status = await navigator.permissions.query({ name: 'notifications' })
    this.status.onchange = () => this.look()
  }

  private look(): void {
    if (this.state === this.known) return
    this.known = this.state
    this.changes.next(this.known)
  }
}
