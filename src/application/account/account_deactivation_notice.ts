import { Subject } from 'rxjs'
import type { UserAccount } from '@/domain/account/user_account'

/** Tells the screen that the server has deactivated an account. The account is signed out by then. */
export class AccountDeactivationNotice {
  private readonly accounts = new Subject<UserAccount>()

  readonly events = this.accounts.asObservable()

  showFor(account: UserAccount): void {
    this.accounts.next(account)
  }
}
