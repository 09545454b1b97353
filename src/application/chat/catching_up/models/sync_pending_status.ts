import { integer, isTrue, type JsonRecord, list, object, orNull, record, text } from '@/core/json/json_reader'
import {
  readPrivateMessageStatus,
  type SyncPrivateMessageStatusModel,
} from './sync_private_message_status_model'

/** What became of messages that were never acknowledged. */
export interface SyncPendingStatus {
  readonly messages: readonly SyncPrivateMessageStatusModel[]
  /** The local ids of the messages that the service has never received. */
  readonly missingKeys: readonly number[]
  /** The request for the rest of the answer, to be sent unchanged; null if this was all. */
  readonly nextRequest: JsonRecord | null
}

/** Returns null for an answer without a result: the service could not look, or has looked for another database. */
export const readSyncPendingStatus = (clientKeyNamespace: string) =>
  object<SyncPendingStatus | null>((field) => {
    const isAnswer = field('recoveryVersion', orNull(integer), null) === 2 && field('success', isTrue)
    if (!isAnswer || field('clientKeyNamespace', text, null) !== clientKeyNamespace) return null
    const asked = new Set(field('clientKeys', list(integer), []))
    const messages = field('messages', list(readPrivateMessageStatus), [])
    const missing = field('complete', isTrue) ? field('missingKeys', list(integer), []) : []
    const found = new Set(messages.map(({ clientKey }) => clientKey))
    return {
      messages: messages.filter(({ clientKey }) => asked.has(clientKey)),
      missingKeys: missing.filter((key) => asked.has(key) && !found.has(key)),
      nextRequest: field('nextRequest', orNull(record), null),
    }
  })
