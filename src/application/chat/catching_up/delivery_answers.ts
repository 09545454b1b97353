import { FormatException } from '@/core/exceptions/format_exception'
import { isTrue, object, text } from '@/core/json/json_reader'
import { readSyncPrivateMessages, type SyncPrivateMessages } from './models/sync_private_messages'

/** A page of the messages of one peer that waited on the server for this device, oldest first. */
export interface DeliveryAnswer {
  readonly messages: readonly (SyncPrivateMessages | null)[]
  /** With this page, everything up to this message has arrived. */
  readonly throughMessageId: string | null
  /** Where the next page begins; null when there is none. */
  readonly continuation: string | null
  /** The service knows that everything up to this message has arrived. */
  readonly frontier: string | null
  /** The page ends early, because the next message would exceed the `maxBytes` of the request. */
  readonly isByteLimited: boolean
}

export const readDeliveryAnswer = object<DeliveryAnswer>((field) => {
  const continuation = field('continuation', text, null)
  if (field('hasMore', isTrue) !== (continuation !== null)) {
    throw new FormatException('Invalid offline Delivery continuation')
  }
  return {
    messages: field('messages', readSyncPrivateMessages, []),
    throughMessageId: field('pageThroughMessageId', text, null),
    continuation,
    frontier: field('deliveredThroughMessageId', text, null),
    isByteLimited: field('byteLimited', isTrue),
  }
})

export const readDeliveredThrough = object((field) => field('deliveredThrough', text))
