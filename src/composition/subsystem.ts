import { AsyncVariable } from '@/platform/async_context/async_variable'
import { lazyViews } from '@/platform/navigation/lazy_view'
import { onceDone } from '@/platform/promises/once_done'
import { type Lookup, ServiceLocator } from '@/platform/service_locator/service_locator'

/** One subsystem's part of the application. A module that exports these functions is one too. */
export interface Subsystem {
  /** Says how each service is made. None is made yet, so the order of subsystems does not matter. */
  register(services: Subsystems): void
  /** Begins what works by itself. All services are registered; the subsystems before this one have begun. */
  start?(get: Lookup): void | Promise<void>
}

/** What only signed-in accounts need. It comes before their home page, and behind the first screen of everybody else. */
export abstract class LaterSubsystems {
  abstract readonly haveBegun: boolean
  /** Ends when all have started. Fails while their code cannot be had; the next call tries again. */
  abstract begin(): Promise<void>
}

/** All services, and the subsystems from which they come. */
export class Subsystems extends ServiceLocator {
  private readonly starts = new Map<Subsystem, () => Promise<void>>()
  /** For each group of pages, what brings its services. */
  readonly firstUses: (() => Promise<void>)[] = []

  /** Ends when these have started; each does so once. */
  async begin(subsystems: readonly Subsystem[]): Promise<void> {
    for (const subsystem of subsystems) {
      if (this.starts.has(subsystem)) continue
      subsystem.register(this)
      // What it starts outlives the page that needed it first, and works for no account in particular.
      const start = async () => AsyncVariable.outside(() => subsystem.start?.(this.get))
      this.starts.set(subsystem, onceDone(start))
    }
    // Side by side: one that waits for a storage keeps no other from beginning.
    await Promise.all(subsystems.map((subsystem) => this.starts.get(subsystem)?.()))
  }

  /**
   * Pages whose code comes with the first of them that is shown, and with it the subsystems that only pages need:
   * `onFirstUse(() => import('./help_pages'), () => import('./help_services'))`, then as `lazyViews`.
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
