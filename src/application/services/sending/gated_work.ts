import { filter, type Subscription } from 'rxjs'
import type { SessionCheck } from '@/application/abstractions/auth_state_manager'
import type { EventGateService } from '@/application/abstractions/socket/event_gate'
import type { Guard } from '@/core/errors/guard'

const errorDelay = 15_000

/**
 * An account's work for which its way to the chat service must be open. It begins whenever that opens and whenever
 * somebody asks, never runs twice at a time, and sees all that was there at the last call. It lives in the account's
 * context, until the account signs out.
 */
export class GatedWork {
  private isWanted = false
  private isRunning = false
  private timer: ReturnType<typeof setTimeout> | undefined
  private readonly opening: Subscription

  constructor(
    private readonly services: { readonly gate: EventGateService; readonly guard: Guard },
    private readonly isSignedIn: SessionCheck,
    private readonly name: string,
    private readonly work: () => Promise<void>,
  ) {
    const opens = services.gate.stateStream.pipe(filter((state) => state === 'open'))
    this.opening = opens.subscribe(() => this.run())
  }

  get isOpen(): boolean {
    return this.isSignedIn() && this.services.gate.isOpen()
  }

  run(): void {
    this.isWanted = true
    if (!this.isRunning) void this.repeat()
  }

  /** For what would otherwise wait for the next connection. */
  runLater(delay: number): void {
    if (!this.isSignedIn()) return
    this.timer ??= setTimeout(() => {
      this.timer = undefined
      this.run()
    }, delay)
  }

  close(): void {
    this.opening.unsubscribe()
    clearTimeout(this.timer)
  }

  private async repeat(): Promise<void> {
    this.isRunning = true
    while (this.isWanted && this.isOpen) {
      this.isWanted = false
      const done = await this.services.guard.runAsync(this.work, { context: this.name })
      if (!done.ok) this.runLater(errorDelay)
    }
    this.isRunning = false
  }
}
