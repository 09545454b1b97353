import { DegradedOperationError } from '@/core/errors/degraded_operation_error'
import type { Guard } from '@/core/errors/guard'

type Task = () => void | Promise<void>

/**
 * Work that subsystems do after the start, whenever the application becomes visible again, and regularly. Each task
 * runs on its own: one that fails or hangs is reported, and does not keep others from running.
 */
export class StartupTasks {
  private readonly afterFirstFrame = new Map<string, Task>()
  private readonly onResume = new Map<string, Task>()
  private readonly cleanups = new Map<string, Task>()
  private hasFirstFrame = false

  constructor(private readonly guard: Guard) {}

  /** Runs the task once, after the first screen has been shown. */
  addAfterFirstFrame(name: string, task: Task): void {
    this.afterFirstFrame.set(name, task)
    if (this.hasFirstFrame) this.run(name, task)
  }

  /** Runs the task whenever the application becomes visible again. */
  addOnResume(name: string, task: Task): void {
    this.onResume.set(name, task)
  }

  /** Runs the task after the first screen, whenever the application becomes visible again, and every few minutes. */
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
