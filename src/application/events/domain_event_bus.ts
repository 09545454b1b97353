import type { DomainEvent } from '@/domain/events/domain_event'
import type { DomainEventPublisher } from './domain_event_publisher'
import type { DomainEventStream } from './domain_event_stream'
import { EventBus } from './event_bus'

/** One object for both interfaces: publishers get it as `DomainEventPublisher`, listeners as `DomainEventStream`. */
export class DomainEventBus
  extends EventBus<DomainEvent>
  implements DomainEventPublisher, DomainEventStream {}
