import type { DomainEvent } from '@/domain/events/domain_event'
import type { DomainEventPublisher } from './domain_event_publisher'
import type { DomainEventStream } from './domain_event_stream'
import { EventBus } from './event_bus'

/** One object for both sides: publishers and listeners each ask for theirs. */
export class DomainEventBus
  extends EventBus<DomainEvent>
  implements DomainEventPublisher, DomainEventStream {}
