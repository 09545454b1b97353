import type { Observable } from 'rxjs'
import type { EventType } from '@/core/helpers/event_bus'
import type { ApplicationEvent } from './application_event'

export abstract class ApplicationEventStream {
  /** The events of one class that are published from now on. */
  abstract on<T extends ApplicationEvent>(type: EventType<T>): Observable<T>
}
