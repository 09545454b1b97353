import type { DomainEventPublisher } from '@/application/abstractions/domain_event_publisher'
import type { DomainEventStream } from '@/application/abstractions/domain_event_stream'
import { EventBus } from '@/core/helpers/event_bus'
import type { DomainEvent } from '@/domain/events/domain_event'

/** One object for both sides: publishers and listeners each ask for theirs. */
export class DomainEventBus
  extends EventBus<DomainEvent>
  implements DomainEventPublisher, DomainEventStream {}
