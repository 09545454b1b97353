/** For a window that has the turn but does not answer: perhaps the browser has put it to sleep. */
const patience = 10_000
/** A window that was just closed may still say that it has the turn. */
const closing = 1_500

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
    this.others = new BroadcastChannel(name)
    this.isGranted = new Promise((answer) => {
      let isWaiting = true
      const giveUp = () => {
        isWaiting = false
        answer(false)
      }
      // A page that is just closing, as after a reload, still has the turn for a moment, but answers no more.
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

  /** A turn that comes when nobody wants it any more is passed on. Chromium can lose the signal to abort a request. */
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
