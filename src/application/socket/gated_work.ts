import { filter, type Subscription } from 'rxjs'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import type { SocketAccount } from './account_workers'
import type { EventGateService } from './event_gate'

const errorDelay = 15_000
/** Before what was left over is done again; then ever more slowly. */
const firstDelay = 5_000
const longestDelay = 60_000

/**
 * An account's work for which its way to the chat service must be open. It begins whenever that opens and whenever
 * somebody asks, never runs twice at a time, and sees all that was there at the last call.
 */
export class GatedWork {
  private isWanted = false
  private running: Promise<void> | null = null
  private timer: ReturnType<typeof setTimeout> | undefined
  /** When it ends, by the clock of the timers. */
  private dueAt = Number.POSITIVE_INFINITY
  /** How often in a row something was left over. */
  private leftovers = 0
  private readonly opening: Subscription

  constructor(
    private readonly services: { readonly gate: EventGateService; readonly guard: Guard },
    private readonly account: SocketAccount,
    private readonly name: string,
    /** Answers true when something is left over, which is then tried again. */
    private readonly work: () => Promise<unknown>,
  ) {
    const states = AccountContext.run(account.id, () => services.gate.stateStream)
    this.opening = states.pipe(filter((state) => state === 'open')).subscribe(() => this.run())
  }

  get isOpen(): boolean {
    return this.account.isSignedIn() && AccountContext.run(this.account.id, () => this.services.gate.isOpen())
  }

  get isRunning(): boolean {
    return this.running !== null
  }

  /** Resolves when all is done that was there at the call, or when the way has closed. */
  run(): Promise<void> {
    this.isWanted = true
    this.running ??= AccountContext.run(this.account.id, () => Promise.resolve().then(() => this.repeat()))
    return this.running
  }

  /** For what would otherwise wait for the next connection. Of several delays the shortest counts. */
  runLater(delay: number): void {
    const dueAt = performance.now() + delay
    if (!this.account.isSignedIn() || dueAt >= this.dueAt) return
    clearTimeout(this.timer)
    this.dueAt = dueAt
    this.timer = setTimeout(() => {
      this.dueAt = Number.POSITIVE_INFINITY
      void this.run()
    }, delay)
  }

  close(): void {
    this.opening.unsubscribe()
    clearTimeout(this.timer)
  }

  private async repeat(): Promise<void> {
    while (this.isWanted && this.isOpen) {
      this.isWanted = false
      const isLeft = await this.services.guard.runAsync(this.work, { context: this.name })
      if (!isLeft.ok) this.runLater(errorDelay)
      else if (isLeft.value === true) this.runLater(Math.min(firstDelay * ++this.leftovers, longestDelay))
      else this.leftovers = 0
    }
    this.running = null
  }
}
