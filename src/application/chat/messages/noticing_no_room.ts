import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { defaultErrorMapper } from '@/core/errors/default_error_mapper'
import { NoRoomForMessagesEvent } from '@/domain/chat/messages/receiving_events'

/** For work that stores what has come: on a full device it stays with the service, and its reader would never know. */
export async function noticingNoRoom<T>(
  events: Pick<DomainEventPublisher, 'publish'>,
  work: () => Promise<T>,
): Promise<T> {
  try {
    return await work()
  } catch (error) {
    if (defaultErrorMapper(error).messageKey === 'errors.storage_full') {
      events.publish(new NoRoomForMessagesEvent())
    }
    throw error
  }
}
