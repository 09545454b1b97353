import type { Observable } from 'rxjs'
import type { DomainEvent } from '@/domain/events/domain_event'
import type { EventType } from './event_bus'

export abstract class DomainEventStream {
  /** The events of one class, and of those derived from it, that are published after the subscription. */
  abstract on<T extends DomainEvent>(type: EventType<T>): Observable<T>
}
