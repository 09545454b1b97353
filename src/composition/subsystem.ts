import type { Lookup, ServiceLocator } from '@/platform/service_locator/service_locator'

/** One subsystem's part of the application. What only its pages need is made in its module under `pages/`. */
export interface Subsystem {
  /** Says how each service is made. None is made yet, so the order of subsystems does not matter. */
  register(services: ServiceLocator): void
  /** Begins what works by itself. All services are registered; the subsystems before this one have started. */
  start?(get: Lookup): void | Promise<void>
}
