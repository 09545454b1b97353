import { Subject } from 'rxjs'
import { NotificationPermission, type NotificationPermissionState } from './notification_permission'

/** A permission for tests, which decide how the user answers. */
export class ManualNotificationPermission extends NotificationPermission {
  private readonly changes = new Subject<NotificationPermissionState>()
  readonly changes$ = this.changes.asObservable()
  questions = 0
  hasJustTapped = true

  constructor(
    public state: NotificationPermissionState = 'undecided',
    /** What the user says when asked. */
    public answer: NotificationPermissionState = 'allowed',
  ) {
    super()
  }

  get canAsk(): boolean {
    return this.state === 'undecided' && this.hasJustTapped
  }

  async request(): Promise<void> {
    if (!this.canAsk) return
    this.questions++
    this.change(this.answer)
  }

  change(state: NotificationPermissionState): void {
    this.state = state
    this.changes.next(state)
  }
}
