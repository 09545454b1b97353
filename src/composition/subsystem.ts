import { AsyncVariable } from '@/platform/async_context/async_variable'
import { lazyViews } from '@/platform/navigation/lazy_view'
import { onceDone } from '@/platform/promises/once_done'
import { type Lookup, ServiceLocator } from '@/platform/service_locator/service_locator'

/** A part of the application with its own services and background work. A module with these functions is one, too. */
export interface Subsystem {
  /** Registers how each service is created. Most are created later, so the order of the subsystems does not matter. */
  register(services: Subsystems): void
  /** Starts background work, once all subsystems of this `begin` are registered. Runs in parallel with the others. */
  start?(get: Lookup): void | Promise<void>
}

/**
 * The subsystems that the sign-in does not need. Loaded before the home page, or after the first screen if nobody is
 * signed in.
 */
export abstract class LaterSubsystems {
  abstract readonly haveBegun: boolean
  /** Resolves when all have started. Rejects if their code cannot be loaded, for example; the next call tries again. */
  abstract begin(): Promise<void>
}

/** The service locator, together with the subsystems that have registered their services in it. */
export class Subsystems extends ServiceLocator {
  private readonly starts = new Map<Subsystem, () => Promise<void>>()
  /** One function for each group of pages. It loads and starts the subsystems that these pages need. */
  readonly firstUses: (() => Promise<void>)[] = []

  /** Registers and starts the subsystems, and resolves when all have started. None starts twice. */
  async begin(subsystems: readonly Subsystem[]): Promise<void> {
    for (const subsystem of subsystems) {
      if (this.starts.has(subsystem)) continue
      subsystem.register(this)
      // The work outlives the page that needed it first, so it must not run in the asynchronous context of an account.
      const start = async () => AsyncVariable.outside(() => subsystem.start?.(this.get))
      this.starts.set(subsystem, onceDone(start))
    }
    // In parallel, so that a subsystem that waits for a storage does not hold up the others.
    await Promise.all(subsystems.map((subsystem) => this.starts.get(subsystem)?.()))
  }

  /**
   * Returns views whose code is loaded when the first of them is shown, as `lazyViews` does. The subsystems that only
   * these pages need are loaded with it: `onFirstUse(() => import('./help_pages'), () => import('./help_services'))`.
   */
  onFirstUse<Pages>(loadPages: () => Promise<Pages>, ...needed: (() => Promise<Subsystem>)[]) {
    const prepare = async () => {
      const [subsystems] = await Promise.all([
        Promise.all(needed.map((load) => load())),
        this.get(LaterSubsystems).begin(),
      ])
      await this.begin(subsystems)
    }
    this.firstUses.push(prepare)
    return lazyViews(async () => {
      const [pages] = await Promise.all([loadPages(), prepare()])
      return pages
    })
  }
}
