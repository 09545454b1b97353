/** How long the page before a reload may take to let go. */
const patience = 1000

/**
 * This window's turn to run the application: the database and the private files serve one window at a time. The
 * turn lasts until the window closes or another one takes it.
 */
export class WindowTurn {
  /** False when another window has the turn; this one then waits until it is told to take it. */
  readonly isGranted: Promise<boolean>

  constructor(
    private readonly onLost: () => void,
    private readonly name = 'window',
  ) {
    this.isGranted = this.request({ signal: AbortSignal.timeout(patience) })
  }

  /** Takes the turn from whichever window has it. */
  async take(): Promise<void> {
    await this.request({ steal: true })
  }

  private request(options: LockOptions): Promise<boolean> {
    return new Promise((answer) => {
      let isMine = false
      const held = navigator.locks.request(this.name, options, () => {
        isMine = true
        answer(true)
        return new Promise<never>(() => {})
      })
      held.catch(() => {
        if (isMine) this.onLost()
        else answer(false)
      })
    })
  }
}
