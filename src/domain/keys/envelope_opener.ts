import type { PayloadMessage } from '@/domain/chat/messages/payload_message'

/**
 * - `keyMismatch`: it was sealed with another secret.
 * - `corrupted`: it is damaged, no secret opens it.
 * - `failed`: there was no secret to try, or something else went wrong.
 * - `pending`: the service is still being asked for a key.
 */
export type DecryptionStatus = 'success' | 'keyMismatch' | 'corrupted' | 'failed' | 'pending'

export type OpenedEnvelope =
  | { readonly status: 'success'; readonly content: string }
  | { readonly status: Exclude<DecryptionStatus, 'success'> }

/** Opens the sealed bodies of messages, also very many of them. */
export abstract class EnvelopeOpener {
  /** Answers each in its place, whatever becomes of the others. */
  abstract open(envelopes: readonly PayloadMessage[], sharedSecret: string): Promise<OpenedEnvelope[]>
}
