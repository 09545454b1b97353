import type { ApplicationEvent } from './application_event'

export abstract class ApplicationEventPublisher {
  /** Returns before any listener hears of the event. */
  abstract publish(event: ApplicationEvent): void
}
