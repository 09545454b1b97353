/**
 * This window's turn to run the application: the database and the private files serve one window at a time.
 * Once granted, the turn lasts until the window closes.
 */
export class WindowTurn {
  readonly granted: Promise<void>

  constructor(name = 'window') {
    this.granted = new Promise((resolve, reject) => {
      const held = navigator.locks.request(name, () => {
        resolve()
        return new Promise<never>(() => {})
      })
      held.catch(reject)
    })
  }

  /** Whether another window is open. After a reload the page before needs a moment to let go. */
  isTaken(): Promise<boolean> {
    return new Promise((resolve, reject) => {
      const timer = setTimeout(() => resolve(true), 1000)
      this.granted.then(() => {
        clearTimeout(timer)
        resolve(false)
      }, reject)
    })
  }
}
