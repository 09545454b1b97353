import type { Observable } from 'rxjs'
import type { EventType } from '@/core/helpers/event_bus'
import type { DomainEvent } from '@/domain/events/domain_event'

export abstract class DomainEventStream {
  /** The events of one class that are published from now on. */
  abstract on<T extends DomainEvent>(type: EventType<T>): Observable<T>
}
