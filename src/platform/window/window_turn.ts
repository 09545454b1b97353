/** For a window that has the turn but does not answer: perhaps the browser has put it to sleep. */
const patience = 10_000

/**
 * This window's turn to run the application: the database and the private files serve one window at a time. The
 * turn lasts until the window closes or another one takes it.
 */
export class WindowTurn {
  /** False when another window has the turn; this one then waits until it is told to take it. */
  readonly isGranted: Promise<boolean>
  private isMine = false
  private readonly others: BroadcastChannel

  constructor(
    private readonly onLost: () => void,
    private readonly name = 'window',
  ) {
    const waiting = new AbortController()
    this.others = new BroadcastChannel(name)
    // A page that is just closing, as after a reload, still has the turn for a moment, but answers no more.
    this.others.onmessage = ({ data }) => {
      if (data === 'mine') waiting.abort()
      else if (this.isMine) this.others.postMessage('mine')
    }
    this.others.postMessage('whose?')
    setTimeout(() => waiting.abort(), patience)
    this.isGranted = this.request({ signal: waiting.signal })
  }

  /** Takes the turn from whichever window has it. */
  async take(): Promise<void> {
    await this.request({ steal: true })
  }

  private request(options: LockOptions): Promise<boolean> {
    return new Promise((answer) => {
      const held = navigator.locks.request(this.name, options, () => {
        this.isMine = true
        this.others.postMessage('mine')
        answer(true)
        return new Promise<never>(() => {})
      })
      held.catch(() => {
        if (this.isMine) this.onLost()
        else answer(false)
      })
    })
  }
}
