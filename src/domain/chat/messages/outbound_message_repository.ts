import type { TextKey } from '@/core/texts/text_table'
import type { Conversation } from '../chats/conversation'
import type { MessageStatus } from './message_status'
import type { PendingMessageGap } from './pending_message_gap'
import type { PrivateMessage } from './private_message'

/** An own message that the server has not confirmed yet. */
export interface OutboundDraft extends Conversation {
  readonly localId: number
}

/**
 * - `claimed`: the caller sends it, and nobody else.
 * - `inFlight`: it is being sent, or nobody knows whether it arrived.
 * - `rejected`: there is nothing to send: it was confirmed, failed or deleted.
 */
export type OutboundSendClaim = 'claimed' | 'inFlight' | 'rejected'

export interface SendAck {
  readonly accountId: string
  readonly localId: number
  /** The id that the server gave the message. */
  readonly messageId: string
  readonly sentAt: number
  readonly receiverId: string | null
  /** The installation that the local id comes from, if the server says so. */
  readonly clientKeyNamespace: string | null
}

/**
 * - `confirmed`: the draft has its id from now on; `matching`: it had it before.
 * - `missing`: there is no such message any more.
 * - `invalidNamespace`: the acknowledgement is for a database that this device had earlier.
 * - `invalidScope`: the message belongs to another account or conversation.
 * - `conflictingIdentity`: the server gave it another id before.
 * - `serverIdCollision`: the id belongs to a message of another conversation.
 */
export type SendAckResult =
  | {
      readonly outcome: 'confirmed' | 'matching'
      readonly message: PrivateMessage
      /** False when the message was deleted or has expired meanwhile: nothing may show it. */
      readonly presentationEligible: boolean
    }
  | {
      readonly outcome:
        | 'missing'
        | 'invalidNamespace'
        | 'invalidScope'
        | 'conflictingIdentity'
        | 'serverIdCollision'
    }

export type SendAckOutcome = SendAckResult['outcome']

/**
 * The way of an own message to the server. Each step says which state it expects, so that queue, acknowledgement,
 * retry and synchronisation can race: the first one wins, and the others are told.
 */
export abstract class OutboundMessageRepository {
  /** What the account still has to send, in the order in which it was written; without those that wait for a file. */
  abstract getSendingMessages(accountId: string): Promise<PrivateMessage[]>
  abstract claimOutboundSend(draft: OutboundDraft): Promise<OutboundSendClaim>
  /** False when the draft is not, or no longer, in the expected state. */
  abstract transitionOutboundDraft(
    draft: OutboundDraft,
    expected: MessageStatus,
    next: MessageStatus,
  ): Promise<boolean>
  /** What the draft answers is gone. It has failed, and quotes nothing any more. False when it waits no longer. */
  abstract failWithoutQuote(draft: OutboundDraft): Promise<boolean>
  /** The file of a draft is on the server: now the draft can go. Null when that was known, or the draft is gone. */
  abstract noteFileArrived(accountId: string, localId: number): Promise<PrivateMessage | null>
  /**
   * A failed draft waits to be sent again; null when it is no failed draft any more. Without `isFileThere` the file of one
   * that has one must go anew.
   */
  abstract claimFailedForRetry(
    accountId: string,
    localId: number,
    options?: { isFileThere?: boolean },
  ): Promise<PrivateMessage | null>
  /**
   * The server does not allow the conversation, for the reason that `messageKey` tells: the text goes, and a chat that has
   * nothing else with it. Its words wait for `ConversationWords`. False when it was settled meanwhile.
   */
  abstract rejectOptimisticSend(draft: OutboundDraft, messageKey: TextKey): Promise<boolean>
  /** The user takes a draft back; only in the expected state, if one is given. False when there is none. */
  abstract discardDraft(draft: OutboundDraft, expected?: MessageStatus): Promise<boolean>
  abstract confirmSendAck(ack: SendAck): Promise<SendAckResult>

  /** Where messages wait whose acknowledgement has not come: by receiver and then in order. */
  abstract getPendingServerOutBox(accountId: string): Promise<PendingMessageGap[]>
  /** The local ids of up to 1000 of them, from the one to the other, both included. */
  abstract getPendingLocalIdsInGap(
    conversation: Conversation,
    startLocalId: number | null,
    endLocalId: number | null,
  ): Promise<number[]>
  /** Messages that their user has taken back before anybody knew whether they had arrived. */
  abstract getTakenBack(accountId: string): Promise<{ receiverId: string; localId: number }[]>
  /** The server never got these. Answers which of them have failed with that: others were settled meanwhile. */
  abstract markReconciliationMissing(
    conversation: Conversation,
    localIds: readonly number[],
  ): Promise<number[]>
}
