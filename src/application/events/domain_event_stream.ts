import type { Observable } from 'rxjs'
import type { DomainEvent } from '@/domain/events/domain_event'
import type { EventType } from './event_bus'

export abstract class DomainEventStream {
  /** The events of one class that are published from now on. */
  abstract on<T extends DomainEvent>(type: EventType<T>): Observable<T>
}
