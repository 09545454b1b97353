import { anyText, type JsonReader, type JsonRecord, orNull, parseJson, record } from '@/core/json/json_reader'
import { type EncryptionType, readEncryptionType } from '@/domain/keys/encryption_type'

/** The body of a message, as it is stored and sent. */
export interface PayloadMessage {
  /** The text, or the description of a media file. Encrypted according to `encryptionType`. */
  readonly content: string
  readonly encryptionType: EncryptionType
  /** How many seconds a timed message exists after it was seen; null for other messages. */
  readonly ttlSeconds: number | null
  /** Decrypts the content. This key is itself encrypted with the shared secret of the two users. */
  readonly encryptedMessageKey: string | null
  readonly senderKeyVersion: number | null
  readonly targetKeyVersion: number | null
}

export function plainPayload(content: string, ttlSeconds: number | null = null): PayloadMessage {
  return {
    content,
    encryptionType: 'none',
    ttlSeconds,
    encryptedMessageKey: null,
    senderKeyVersion: null,
    targetKeyVersion: null,
  }
}

/** Returns how long the server keeps the file of a message. For a timed message, a short time is enough. */
export function privateMessageFileRetentionSeconds({ encryptionType, ttlSeconds }: PayloadMessage): number {
  const day = 86_400
  return encryptionType === 'e2ee' && ttlSeconds !== null ? 7 * day : 90 * day
}

/**
 * Replaces a damaged payload. No key can decrypt this one, so it is shown like any other text that cannot be decrypted.
 */
export const unreadablePayload: PayloadMessage = { ...plainPayload(''), encryptionType: 'e2ee' }

/** The object in which a payload is stored and sent. Members that are undefined are left out of the JSON. */
export function payloadToJson(payload: PayloadMessage): JsonRecord {
  return {
    content: payload.content,
    encryptionType: payload.encryptionType,
    ttlSeconds: payload.ttlSeconds ?? undefined,
    encryptedMessageKey: payload.encryptedMessageKey ?? undefined,
    senderKeyVersion: payload.senderKeyVersion ?? undefined,
    targetKeyVersion: payload.targetKeyVersion ?? undefined,
  }
}

export function payloadToJsonText(payload: PayloadMessage): string {
  return JSON.stringify(payloadToJson(payload))
}

/** Also accepts the field names of older messages. A value that is not an object becomes an empty payload. */
export const readPayload: JsonReader<PayloadMessage> = (value, name) => {
  // The value is undefined only if the text was not valid JSON. `record` throws then.
  const json = value === undefined ? record(value, name) : orNull(record)(value)
  if (!json) return plainPayload('')
  const encryptedMessageKey = firstText(json, 'encryptedMessageKey', 'encrypted_message_key', 'messageKey')
  const isSecret = json.isSecret === true || json.is_secret === true || Boolean(encryptedMessageKey)
  return {
    content: firstText(json, 'content', 'value') ?? '',
    encryptionType:
      readEncryptionType(firstText(json, 'encryptionType', 'encryption_type') ?? '') ??
      (isSecret ? 'e2ee' : 'none'),
    ttlSeconds: firstInteger(json, 'ttlSeconds', 'ttl_seconds'),
    encryptedMessageKey,
    senderKeyVersion: firstInteger(json, 'senderKeyVersion', 'sender_key_version'),
    targetKeyVersion: firstInteger(json, 'targetKeyVersion', 'target_key_version'),
  }
}

/** Throws a `FormatException` for invalid JSON. */
export function parsePayload(json: string): PayloadMessage {
  return parseJson(json, readPayload, 'payload')
}

/** Never throws: a payload that a peer has damaged must not keep other messages from being read. */
export function parseReceivedPayload(json: unknown): PayloadMessage {
  const payload = typeof json === 'string' ? parseJson(json, orNull(readPayload)) : null
  return payload ?? unreadablePayload
}

function firstText(json: JsonRecord, ...names: string[]): string | null {
  const value = first(json, names)
  return value === null ? null : anyText(value)
}

/** Limits numbers to the safe range, because they come from a peer. */
function firstInteger(json: JsonRecord, ...names: string[]): number | null {
  const value = first(json, names)
  const number = typeof value === 'number' ? Math.trunc(value) : parseInteger(String(value))
  return number && Math.max(Number.MIN_SAFE_INTEGER, Math.min(number, Number.MAX_SAFE_INTEGER))
}

function parseInteger(text: string): number | null {
  return /^\s*[+-]?\d+\s*$/.test(text) ? Number(text) : null
}

function first(json: JsonRecord, names: string[]): unknown {
  return names.map((name) => json[name]).find((value) => value !== undefined && value !== null) ?? null
}
