import type { ApplicationEvent } from '@/application/abstractions/application_event'
import type { ApplicationEventPublisher } from '@/application/abstractions/application_event_publisher'
import type { ApplicationEventStream } from '@/application/abstractions/application_event_stream'
import { EventBus } from '@/core/helpers/event_bus'

/** One object for both sides: publishers and listeners each ask for theirs. */
export class ApplicationEventBus
  extends EventBus<ApplicationEvent>
  implements ApplicationEventPublisher, ApplicationEventStream {}
