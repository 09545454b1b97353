/** Milliseconds to wait for a window that has the turn but does not answer: the browser may have suspended it. */
const patience = 10_000
/** Milliseconds to wait after another window has answered that it has the turn: it may close right after that. */
const closing = 1_500

/**
 * This window's turn to run the application: the database and the private files serve one window at a time. The
 * turn lasts until the window closes or another one takes it.
 */
export class WindowTurn {
  /** Resolves to true when this window gets the turn, or to false if another one keeps it. Only `take` gets it then. */
  readonly isGranted: Promise<boolean>
  private isMine = false
  private readonly others: BroadcastChannel

  constructor(
    private readonly onLost: () => void,
    private readonly name = 'window',
  ) {
    this.others = new BroadcastChannel(name)
    this.isGranted = new Promise((answer) => {
      let isWaiting = true
      const giveUp = () => {
        isWaiting = false
        answer(false)
      }
      // A page that is just closing, as during a reload, still has the turn for a moment, but does not answer.
      this.others.onmessage = ({ data }) => {
        if (data === 'mine') setTimeout(giveUp, closing)
        else if (this.isMine) this.others.postMessage('mine')
      }
      this.others.postMessage('whose?')
      setTimeout(giveUp, patience)
      this.request({}, () => isWaiting).then(() => answer(true), giveUp)
    })
  }

  /** Takes the turn from whichever window has it. */
  take(): Promise<void> {
    return this.request({ steal: true })
  }

  /**
   * Requests the lock. If it is granted when `isWanted` returns false, it is released at once. This replaces an
   * `AbortSignal`, which Chromium can lose.
   */
  private request(options: LockOptions, isWanted = () => true): Promise<void> {
    return new Promise((granted, refused) => {
      const held = navigator.locks.request(this.name, options, () => {
        if (!isWanted()) return
        this.isMine = true
        this.others.postMessage('mine')
        granted()
        return new Promise<never>(() => {})
      })
      held.catch((error) => {
        if (this.isMine) this.onLost()
        else refused(error)
      })
    })
  }
}
