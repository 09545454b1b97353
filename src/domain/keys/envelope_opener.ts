import type { PayloadMessage } from '@/domain/chat/messages/payload_message'

/**
 * - `keyMismatch`: the secret does not open the text. Another one may.
 * - `corrupted`: the text is damaged, so no secret opens it.
 * - `failed`: there was no secret to try, or an unexpected error occurred.
 * - `pending`: a missing key is still being requested from the service.
 */
export type DecryptionStatus = 'success' | 'keyMismatch' | 'corrupted' | 'failed' | 'pending'

export type OpenedEnvelope =
  | { readonly status: 'success'; readonly content: string }
  | { readonly status: Exclude<DecryptionStatus, 'success'> }

/** Decrypts the texts of messages, even very many at once. */
export abstract class EnvelopeOpener {
  /** Returns one result for each envelope, in the same order. A failure does not affect the other results. */
  abstract open(envelopes: readonly PayloadMessage[], sharedSecret: string): Promise<OpenedEnvelope[]>
}
