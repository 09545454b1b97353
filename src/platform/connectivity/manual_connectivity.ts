import { Subject } from 'rxjs'
import { Connectivity } from './connectivity'

/** A `Connectivity` whose state is set from outside: by the browser's events, or by a test. */
export class ManualConnectivity extends Connectivity {
  private online = true
  private readonly changes = new Subject<boolean>()
  readonly changes$ = this.changes.asObservable()

  get isOnline(): boolean {
    return this.online
  }

  setOnline(online: boolean): void {
    if (online === this.online) return
    this.online = online
    this.changes.next(online)
  }
}
