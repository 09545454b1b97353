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
 * - `claimed`: the caller, and nobody else, sends the message.
 * - `inFlight`: it is being sent, or it is unknown whether it has arrived.
 * - `rejected`: there is nothing to send. The message was confirmed, failed or deleted, or its file is not uploaded
 *   yet.
 */
export type OutboundSendClaim = 'claimed' | 'inFlight' | 'rejected'

export interface SendAck {
  readonly accountId: string
  readonly localId: number
  /** The id that the server gave the message. */
  readonly messageId: string
  readonly sentAt: number
  readonly receiverId: string | null
  /** Identifies the database that the local id comes from; null if the server does not send it. */
  readonly clientKeyNamespace: string | null
}

/**
 * - `confirmed`: the draft has got its id from the server. `matching`: it had this id before.
 * - `missing`: the message does not exist any more.
 * - `invalidNamespace`: the acknowledgement is for another database, such as one that this device had earlier.
 * - `invalidScope`: the message belongs to another account or conversation.
 * - `conflictingIdentity`: the message has already got another id from the server.
 * - `serverIdCollision`: the id belongs to a message with another sender or receiver.
 */
export type SendAckResult =
  | {
      readonly outcome: 'confirmed' | 'matching'
      readonly message: PrivateMessage
      /** False if the message must not be shown, for example because it was deleted or has expired meanwhile. */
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
 * Tracks own messages on their way to the server. Queue, acknowledgement, retry and synchronisation can race, so each
 * step names the state that it expects: the first one wins, and the others learn that they came too late.
 */
export abstract class OutboundMessageRepository {
  /** Returns what can be sent now, in the order of writing. Leaves out messages whose files are not uploaded yet. */
  abstract getSendingMessages(accountId: string): Promise<PrivateMessage[]>
  abstract claimOutboundSend(draft: OutboundDraft): Promise<OutboundSendClaim>
  /** Returns false if the draft is not in the expected state, or not any more. */
  abstract transitionOutboundDraft(
    draft: OutboundDraft,
    expected: MessageStatus,
    next: MessageStatus,
  ): Promise<boolean>
  /**
   * Marks a draft as failed and drops its quote, because the quoted message is gone. Returns false if the draft was not
   * waiting to be sent.
   */
  abstract failWithoutQuote(draft: OutboundDraft): Promise<boolean>
  /**
   * Lets a draft be sent, because its file is uploaded now. Returns null if the draft is not waiting for its file any
   * more.
   */
  abstract noteFileArrived(accountId: string, localId: number): Promise<PrivateMessage | null>
  /**
   * Lets a failed draft wait to be sent again. Returns null if there is no such failed draft. Unless `isFileThere` is
   * set, the draft's file is uploaded again.
   */
  abstract claimFailedForRetry(
    accountId: string,
    localId: number,
    options?: { isFileThere?: boolean },
  ): Promise<PrivateMessage | null>
  /**
   * Removes a message that the server has refused because the conversation is not allowed. Also removes the chat if it
   * is empty then. Keeps the text and the reason `messageKey`, so that the text can return to the input field. Returns
   * false if the message was settled meanwhile.
   */
  abstract rejectOptimisticSend(draft: OutboundDraft, messageKey: TextKey): Promise<boolean>
  /** Deletes a draft for the user; with `expected`, only in this state. Returns false if there is no such draft. */
  abstract discardDraft(draft: OutboundDraft, expected?: MessageStatus): Promise<boolean>
  abstract confirmSendAck(ack: SendAck): Promise<SendAckResult>

  /** Returns where acknowledgements are missing, ordered by receiver and then by message. */
  abstract getPendingServerOutBox(accountId: string): Promise<PendingMessageGap[]>
  /** Returns the local ids of up to 1000 unacknowledged messages between two local ids, including these. */
  abstract getPendingLocalIdsInGap(
    conversation: Conversation,
    startLocalId: number | null,
    endLocalId: number | null,
  ): Promise<number[]>
  /** Returns messages that the user deleted before it was known whether they had arrived. */
  abstract getTakenBack(accountId: string): Promise<{ receiverId: string; localId: number }[]>
  /**
   * Marks messages as failed that the server never got. Returns the ids of those changed: the others were settled
   * meanwhile.
   */
  abstract markReconciliationMissing(
    conversation: Conversation,
    localIds: readonly number[],
  ): Promise<number[]>
}
