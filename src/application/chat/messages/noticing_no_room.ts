import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { defaultErrorMapper } from '@/core/errors/default_error_mapper'
import { NoRoomForMessagesEvent } from '@/domain/chat/messages/receiving_events'

/** Publishes an event if the disk is full: received messages then stay on the service, and the user has to know. */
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
