import { DegradedOperationError } from '@/core/errors/degraded_operation_error'
import type { Guard } from '@/core/errors/guard'

type Task = () => void | Promise<void>

/**
 * What subsystems have to do around the life of the application. Each task runs by itself: one that fails or hangs
 * is reported and keeps no other from running.
 */
export class StartupTasks {
  private readonly afterFirstFrame = new Map<string, Task>()
  private readonly onResume = new Map<string, Task>()
  private readonly cleanups = new Map<string, Task>()
  private hasFirstFrame = false

  constructor(private readonly guard: Guard) {}

  /** Once, when the first screen stands. */
  addAfterFirstFrame(name: string, task: Task): void {
    this.afterFirstFrame.set(name, task)
    if (this.hasFirstFrame) this.run(name, task)
  }

  /** Each time that the application comes back into sight. */
  addOnResume(name: string, task: Task): void {
    this.onResume.set(name, task)
  }

  /** At the start, on each return and every few minutes. */
  addCleanup(name: string, task: Task): void {
    this.cleanups.set(name, task)
    if (this.hasFirstFrame) this.run(name, task)
  }

  runAfterFirstFrame(): void {
    this.hasFirstFrame = true
    this.runAll(this.afterFirstFrame)
    this.runCleanup()
  }

  runOnResume(): void {
    this.runAll(this.onResume)
    this.runCleanup()
  }

  runCleanup(): void {
    this.runAll(this.cleanups)
  }

  private runAll(tasks: ReadonlyMap<string, Task>): void {
    for (const [name, task] of tasks) this.run(name, task)
  }

  private run(name: string, task: Task): void {
    const overdue = setTimeout(() => {
      this.guard.capture(new DegradedOperationError(name, 'not done after a minute'), name)
    }, 60_000)
    void this.guard.runBoundary(async () => task(), name).finally(() => clearTimeout(overdue))
  }
}
