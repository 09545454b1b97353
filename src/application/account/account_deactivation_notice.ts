import { Subject } from 'rxjs'

/** Tells the screen that the server has deactivated an account, which is signed out by then. */
export class AccountDeactivationNotice {
  private readonly userIds = new Subject<string>()

  readonly events = this.userIds.asObservable()

  showFor(userId: string): void {
    this.userIds.next(userId)
  }
}
