import type { ServiceLocator } from '@/platform/service_locator/service_locator'

/** The stages in which the application is put together; each runs for all subsystems before the next begins. */
export const stages = ['foundation', 'data', 'application', 'core', 'presentation', 'notifications'] as const

export type Stage = (typeof stages)[number]

/** What one subsystem registers, by stage. What only its pages need is made in its module under `pages/`. */
export type Subsystem = Partial<Record<Stage, (services: ServiceLocator) => void | Promise<void>>>
