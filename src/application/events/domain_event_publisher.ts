import type { DomainEvent } from '@/domain/events/domain_event'

export abstract class DomainEventPublisher {
  /** Returns before any listener hears of the event. */
  abstract publish(event: DomainEvent): void
}
