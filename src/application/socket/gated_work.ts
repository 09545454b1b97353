import { filter, type Subscription } from 'rxjs'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import type { SocketAccount } from './account_workers'
import type { EventGateService } from './event_gate'

const errorDelay = 15_000
/** In milliseconds, before work that was left over is tried again. Further pauses are longer, up to `longestDelay`. */
const firstDelay = 5_000
const longestDelay = 60_000

/**
 * An account's work that needs an open gate, which means a usable connection to the chat service. It runs whenever the
 * gate opens, and whenever `run` is called while the gate is open, but never twice at the same time: a call during a
 * run starts another one afterwards.
 */
export class GatedWork {
  private isWanted = false
  private running: Promise<void> | null = null
  private timer: ReturnType<typeof setTimeout> | undefined
  /** When `timer` ends, by `performance.now()`. */
  private dueAt = Number.POSITIVE_INFINITY
  /** How often in a row something was left over. */
  private leftovers = 0
  private readonly opening: Subscription

  constructor(
    private readonly services: { readonly gate: EventGateService; readonly guard: Guard },
    private readonly account: SocketAccount,
    private readonly name: string,
    /** Returns true if something is left over. The work is then run again after a pause. */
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

  /** Runs the work, if necessary after the present run. Resolves when that is done, or when the gate is not open. */
  run(): Promise<void> {
    this.isWanted = true
    this.running ??= AccountContext.run(this.account.id, () => Promise.resolve().then(() => this.repeat()))
    return this.running
  }

  /**
   * Runs the work after `delay` milliseconds, not only on the next connection. Of several delays, the one that ends
   * first counts.
   */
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
