import { filter, map, Subject } from 'rxjs'
import { AppLifecycle } from './app_lifecycle'

/** An `AppLifecycle` whose state is set from outside: by the page's events, or by a test. */
export class ManualLifecycle extends AppLifecycle {
  private visible = true
  private readonly changes = new Subject<boolean>()

  readonly resumed$ = this.changes.pipe(
    filter((visible) => visible),
    map(() => {}),
  )
  readonly hidden$ = this.changes.pipe(
    filter((visible) => !visible),
    map(() => {}),
  )

  get isVisible(): boolean {
    return this.visible
  }

  setVisible(visible: boolean): void {
    if (visible === this.visible) return
    this.visible = visible
    this.changes.next(visible)
  }
}
