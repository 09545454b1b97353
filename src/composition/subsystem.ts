import type { Lookup, ServiceLocator } from '@/platform/service_locator/service_locator'

/** One subsystem's part of the application. What only its pages need is made in its module under `pages/`. */
export interface Subsystem {
  /** Says how each service is made. None is made yet, so the order of subsystems does not matter. */
  register(services: ServiceLocator): void
  /** Begins what works by itself. All services are registered; the subsystems before this one have started. */
  start?(get: Lookup): void | Promise<void>
}

/** The subsystems whose code comes behind the first screen. */
export abstract class LaterSubsystems {
  /** Ends when all have started. Fails while their code cannot be had; the next call tries again. */
  abstract begin(): Promise<void>
}
